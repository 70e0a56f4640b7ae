import search from '@material-symbols/svg-400/rounded/search.svg';
import { InteractiveCardFrame } from '../../cards/interactive_card_frame.tsx';
import { Tooltip } from '../../controls/tooltip.tsx';
import { Icon } from '../../icons/icon.tsx';
import styles from './header_search_button.module.css';

interface HeaderSearchButtonProps {
  readonly label: string;
  /** Whether something stands in the field that it opens. */
  readonly hasText: boolean;
  readonly onTap: () => void;
}

/** Stands in for the search field where there is no room for it. */
export function HeaderSearchButton({ label, hasText, onTap }: HeaderSearchButtonProps) {
  return (
    <Tooltip text={label}>
      <InteractiveCardFrame label={label} testId="desktop-header:search-button" onTap={onTap}>
        {({ hovered, focused }) => (
          <div className={styles.button} data-lit={hovered || focused}>
            <Icon image={search} size={18} />
            {hasText && <span className={styles.dot} data-testid="desktop-header:search-dot" />}
          </div>
        )}
      </InteractiveCardFrame>
    </Tooltip>
  );
}
