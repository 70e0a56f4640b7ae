/*
 * Draws a card with an icon, a title, a line of detail and a chevron, and leaves focus and
 * selection to PageButton. Being the main card means two things at once: data-main marks it for
 * the styles, and isFirst singles it out for the focus, so a page should have one such card at a
 * time.
 */
import chevron from '@material-symbols/svg-400/rounded/chevron_right.svg';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { PageButton } from '../../orvy_design/pages/page_button.tsx';
import styles from './choice_button.module.css';

interface ChoiceButtonProps {
  readonly icon: string;
  readonly title: string;
  readonly detail: string;
  readonly focusId: string;
  /** The one that most people want. */
  readonly isMain?: boolean;
  readonly onSelect: () => void;
}

/** One way on, with a line that says what it means. */
export function ChoiceButton(props: ChoiceButtonProps) {
  const { icon, title, detail, focusId, isMain = false, onSelect } = props;
  return (
    <PageButton shape="card" focusId={focusId} isFirst={isMain} onSelect={onSelect}>
      <div className={styles.choice} data-main={isMain}>
        <Icon image={icon} />
        <div className={styles.texts}>
          <strong>{title}</strong>
          <span>{detail}</span>
        </div>
        <Icon image={chevron} size={20} className={styles.chevron} />
      </div>
    </PageButton>
  );
}
