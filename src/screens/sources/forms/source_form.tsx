/*
 * Lays out what the source forms have in common: the fields, then the error, then the button. It
 * keeps no state of its own.
 */
import type { ReactNode } from 'react';
import { FormError, SubmitButton } from '../../../orvy_design/pages/form_parts.tsx';
import styles from './source_form.module.css';

interface SourceFormProps {
  readonly submitLabel: string;
  readonly isBusy: boolean;
  readonly errorText: string | undefined;
  /**
   * Reaches only the button; Enter in a field has to be handled by the fields themselves.
   */
  readonly onSubmit: (() => void) | undefined;
  /** Its fields. */
  readonly children: ReactNode;
}

/** No `form` element: browsers would offer to keep its passwords. */
export function SourceForm(props: SourceFormProps) {
  const { submitLabel, isBusy, errorText, onSubmit, children } = props;
  return (
    <div className={styles.form}>
      {children}
      <FormError text={errorText} />
      <SubmitButton text={submitLabel} isBusy={isBusy} onSubmit={onSubmit} />
    </div>
  );
}
