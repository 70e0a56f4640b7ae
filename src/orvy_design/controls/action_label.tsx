import { Icon } from '../icons/icon.tsx';
import { BrandLoader } from '../progress/brand_loader.tsx';
import styles from './action_label.module.css';

interface ActionLabelProps {
  readonly icon: string;
  /** Without it the button is round. */
  readonly label?: string;
  readonly isBusy?: boolean;
  /** Whether it is what most people want. */
  readonly isEmphasised?: boolean;
}

/** What a button for the remote shows. */
export function ActionLabel({ icon, label, isBusy, isEmphasised = false }: ActionLabelProps) {
  return (
    <div className={styles.action} data-emphasised={isEmphasised} data-round={!label}>
      <span className={styles.slot}>
        {isBusy ? <BrandLoader tone="mono" size="sm" /> : <Icon image={icon} />}
      </span>
      {label}
    </div>
  );
}
