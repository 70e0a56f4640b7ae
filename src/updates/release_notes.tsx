import { useTexts } from '../core/texts/use_texts.ts';
import type { AppUpdateManifest } from './app_update_manifest.ts';
import styles from './release_notes.module.css';

/** What is new, in the maker's own lines. */
export function ReleaseNotes({ manifest }: { manifest: AppUpdateManifest }) {
  const { localeName } = useTexts();
  return <p className={styles.notes}>{manifest.notes[localeName]}</p>;
}
