import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react';
import styles from './fitting_lines.module.css';

/** As many whole lines of a text as there is room for, up to a number. */
export function FittingLines({ text, maxLines }: { text: string; maxLines: number }) {
  const room = useRef<HTMLDivElement>(null);
  const [lines, setLines] = useState(maxLines);
  useLayoutEffect(() => {
    const element = room.current!;
    const lineHeight = Number.parseFloat(getComputedStyle(element).lineHeight);
    const measure = () => setLines(Math.floor(element.clientHeight / lineHeight + 0.1));
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    measure();
    return () => sizes.disconnect();
  }, []);
  const clamp = (count: number): CSSProperties => ({ WebkitLineClamp: count });
  return (
    <div ref={room} className={styles.room}>
      {/* Keeps the height that the text would like to have. */}
      <p className={styles.wish} style={clamp(maxLines)} aria-hidden>
        {text}
      </p>
      {lines > 0 && (
        <p className={styles.text} style={clamp(Math.min(lines, maxLines))}>
          {text}
        </p>
      )}
    </div>
  );
}
