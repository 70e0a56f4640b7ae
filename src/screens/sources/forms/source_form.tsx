import type { ReactNode } from 'react';
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import styles from './source_form.module.css';

interface SourceFormProps {
  readonly submitLabel: string;
  readonly isBusy: boolean;
  readonly errorText: string | undefined;
  readonly onSubmit: (() => void) | undefined;
  /** Its fields. */
  readonly children: ReactNode;
}

export function SourceForm(props: SourceFormProps) {
  const { submitLabel, isBusy, errorText, onSubmit, children } = props;
  return (
    <div className={styles.form}>
      {children}
      {errorText && (
        <p role="alert" className={styles.error}>
          {errorText}
        </p>
      )}
      <FilledButton isBusy={isBusy} onPressed={onSubmit}>
        {submitLabel}
      </FilledButton>
    </div>
  );
}
