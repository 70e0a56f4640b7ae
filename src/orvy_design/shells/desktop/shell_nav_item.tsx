/*
 * Draws one tab of the desktop header as a plain button. `aria-current` also has a use beyond
 * accessibility: the header's row looks for it to place its light.
 */
import { Icon } from '../../icons/icon.tsx';
import styles from './shell_nav_item.module.css';

interface ShellNavItemProps {
  readonly icon: string;
  readonly label: string;
  readonly isSelected: boolean;
  readonly onTap: () => void;
}

export function ShellNavItem({ icon, label, isSelected, onTap }: ShellNavItemProps) {
  return (
    <button
      type="button"
      className={styles.item}
      aria-current={isSelected ? 'page' : undefined}
      onClick={onTap}
    >
      <Icon image={icon} size={18} />
      {label}
    </button>
  );
}
