import styles from './cast_avatar_fallback.module.css';

const graphemes = new Intl.Segmenter();

/** The first letter of a name, in place of a photo. */
export function CastAvatarFallback({ name }: { name: string }) {
  const [first] = graphemes.segment(name.trim());
  return <div className={styles.avatar}>{first?.segment.toUpperCase() ?? '?'}</div>;
}
