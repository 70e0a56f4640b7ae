import { useTexts } from '../../../core/texts/use_texts.ts';
import { touchDestinations } from '../shell_destinations.ts';
import styles from './mobile_nav_bar.module.css';
import { MobileNavItem } from './mobile_nav_item.tsx';

interface MobileNavBarProps {
  /** Path of the page that is shown. */
  readonly path: string;
  readonly onSelect: (path: string) => void;
}

/** Leads to the tabs of a phone; a light slides to the one that is open. */
export function MobileNavBar({ path, onSelect }: MobileNavBarProps) {
  const texts = useTexts();
  const active = touchDestinations.findIndex((one) => path.startsWith(one.path));
  return (
    <nav className={styles.bar}>
      {active >= 0 && (
        <div className={styles.highlight} style={{ translate: `${active * 100}%` }} />
      )}
      {touchDestinations.map(({ path: target, label, icon, selectedIcon }, index) => (
        <MobileNavItem
          key={target}
          testId={`mobile-nav-item-${target}`}
          label={label(texts)}
          icon={icon}
          selectedIcon={selectedIcon}
          isSelected={index === active}
          onTap={() => onSelect(target)}
        />
      ))}
    </nav>
  );
}
