/*
 * Draws a small badge with up to three language codes of a title, or a general text when no code
 * is left.
 */
import library from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import styles from './in_catalog_badge.module.css';

const MAX_LANGUAGES = 3;

/** Says that the user's own sources have a title, and in which languages. */
export function InCatalogBadge({ languageCodes }: { languageCodes: ReadonlySet<string> }) {
  const { search } = useTexts();
  // Cuts before it sorts: `fr`, an empty code, `en`, `de` and `it` become `fr`, `en`, `de` and are
  // shown as DE · EN · FR.
  const languages = [...languageCodes].filter(Boolean).slice(0, MAX_LANGUAGES).toSorted();
  return (
    <span className={styles.badge}>
      <Icon image={library} size={11} />
      <span className={styles.text}>
        {languages.map((code) => code.toUpperCase()).join(' · ') || search.inCatalog}
      </span>
    </span>
  );
}
