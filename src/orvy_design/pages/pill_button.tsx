import { PageButton } from './page_button.tsx';
import styles from './pill_button.module.css';

interface PillButtonProps {
  readonly text: string;
  readonly focusId: string;
  /** The one that leads on. */
  readonly isMain?: boolean;
  /** Where a remote control begins; the main one, unless told otherwise. */
  readonly isFirst?: boolean;
  readonly onSelect: () => void;
}

export function PillButton(props: PillButtonProps) {
  const { text, focusId, isMain = false, isFirst = isMain, onSelect } = props;
  return (
    <PageButton shape="pill" focusId={focusId} isFirst={isFirst} onSelect={onSelect}>
      <span className={styles.pill} data-main={isMain}>
        {text}
      </span>
    </PageButton>
  );
}
