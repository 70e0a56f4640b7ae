import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import styles from './header_search_area.module.css';
import { HeaderSearchButton } from './header_search_button.tsx';

const GAP = 16;
const LEAST_FIELD_WIDTH = 200;

interface HeaderSearchAreaProps {
  readonly navRow: ReactNode;
  readonly field: ReactNode;
  /** The input within the field. */
  readonly input: RefObject<HTMLInputElement | null>;
  readonly hasText: boolean;
  /** Hangs below the field. */
  readonly panel: ReactNode;
}

/** The tabs, and beside them the search field: a button that opens over them where room is short. */
export function HeaderSearchArea(props: HeaderSearchAreaProps) {
  const { navRow, field, input, hasText, panel } = props;
  const { shell } = useTexts();
  const [area, isCompact] = useIsCompact();
  return (
    <div ref={area} className={styles.area} data-compact={isCompact}>
      <div className={styles.tabs}>{navRow}</div>
      <div className={styles.field}>{field}</div>
      {isCompact && (
        <div className={styles.button}>
          <HeaderSearchButton
            label={shell.openSearch}
            hasText={hasText}
            onTap={() => input.current?.focus()}
          />
        </div>
      )}
      {panel && <div className={styles.panel}>{panel}</div>}
    </div>
  );
}

/** Whether the tabs leave the field less room than it needs. */
function useIsCompact() {
  const area = useRef<HTMLDivElement>(null);
  const [isCompact, setIsCompact] = useState(false);
  useLayoutEffect(() => {
    const element = area.current!;
    const tabs = element.firstElementChild as HTMLElement;
    const measure = () =>
      setIsCompact(element.offsetWidth - tabs.offsetWidth - GAP < LEAST_FIELD_WIDTH);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    observer.observe(tabs);
    return () => observer.disconnect();
  }, []);
  return [area, isCompact] as const;
}
