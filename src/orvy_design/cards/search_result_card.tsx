/*
 * Joins a focusable picture with a title and an optional subtitle below it. Only the picture lies
 * inside the focusable element; the text lies outside and is passed in as a spoken name instead.
 * Focus and selection go directly between the caller and that element, without any state here.
 */
import type { ReactNode } from 'react';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import type { TvFocusableProps } from '../../tv_focus/tv_focusable.tsx';
import styles from './search_result_card.module.css';

/**
 * Just these focus props are open to the caller. Region, radius and tint are set here.
 */
interface SearchResultCardProps extends Pick<
  TvFocusableProps,
  'label' | 'isEntryPoint' | 'priority' | 'autofocus' | 'onSelect' | 'onLongPress' | 'onFocusChange'
> {
  readonly title: string;
  readonly subtitle?: string;
  readonly artwork?: ReactNode;
  /** Shown when there is no artwork. */
  readonly placeholder: ReactNode;
  /** Drawn over the artwork. */
  readonly overlay?: ReactNode;
}

/** A title's poster with its name, which grows while it has the focus. */
export function SearchResultCard(props: SearchResultCardProps) {
  // What is left after taking out the card's own props is exactly the picked ones, ready to be
  // spread.
  const { title, subtitle, artwork, placeholder, overlay, ...focusable } = props;
  // “Grey Point” with “2021” is spoken as “Grey Point, 2021”. Only null or undefined artwork gives
  // way to the placeholder.
  return (
    <div className={styles.card}>
      <div className={styles.frame}>
        <TvFocusable
          {...focusable}
          region="tv-page"
          borderRadius={14}
          tint={false}
          spokenName={subtitle ? `${title}, ${subtitle}` : title}
        >
          <div className={styles.art}>
            {artwork ?? placeholder}
            {overlay && <div className={styles.overlay}>{overlay}</div>}
          </div>
        </TvFocusable>
      </div>
      <div className={styles.title}>{title}</div>
      {subtitle && <div className={styles.subtitle}>{subtitle}</div>}
    </div>
  );
}
