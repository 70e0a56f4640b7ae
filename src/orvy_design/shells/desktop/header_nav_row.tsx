import { useLayoutEffect, useRef, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { touchDestinations } from '../shell_destinations.ts';
import styles from './header_nav_row.module.css';
import { ShellNavItem } from './shell_nav_item.tsx';

interface HeaderNavRowProps {
  /** Path of the page that is shown. */
  readonly path: string;
  readonly onNavigate: (path: string) => void;
}

/** Leads to the tabs of a desktop; a light slides to the one that is open. */
export function HeaderNavRow({ path, onNavigate }: HeaderNavRowProps) {
  const texts = useTexts();
  const active = touchDestinations.findIndex((one) => path.startsWith(one.path));
  const [row, light] = useSelectedPlace();
  return (
    <nav ref={row} className={styles.row}>
      {light && <div className={styles.light} style={light} />}
      {touchDestinations.map(({ path: target, label, icon }, index) => (
        <ShellNavItem
          key={target}
          icon={icon}
          label={label(texts)}
          isSelected={index === active}
          onTap={() => onNavigate(target)}
        />
      ))}
    </nav>
  );
}

/** Where the selected item lies in its row. */
function useSelectedPlace() {
  const row = useRef<HTMLElement>(null);
  const [place, setPlace] = useState<{ readonly left: number; readonly width: number }>();
  useLayoutEffect(() => {
    const measure = () => {
      const item = row.current!.querySelector<HTMLElement>('[aria-current]');
      const next = item ? { left: item.offsetLeft, width: item.offsetWidth } : undefined;
      setPlace((old) => (old?.left === next?.left && old?.width === next?.width ? old : next));
    };
    measure();
    // Its fonts may still be loading.
    const observer = new ResizeObserver(measure);
    observer.observe(row.current!);
    return () => observer.disconnect();
  });
  return [row, place] as const;
}
