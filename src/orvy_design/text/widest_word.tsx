import styles from './widest_word.module.css';

interface WidestWordProps {
  readonly texts: readonly string[];
  /** Gives it the font of the texts, and what lies beside them. */
  readonly className?: string | undefined;
}

/** Takes no height, only the width that a column needs so that no word of its texts breaks. */
export function WidestWord({ texts, className = '' }: WidestWordProps) {
  const words = new Set(texts.flatMap((text) => text.split(/\s+/)));
  return (
    <span aria-hidden className={`${styles.words} ${className}`}>
      {[...words].join('\n')}
    </span>
  );
}
