import { useId, type ComponentProps, type ReactNode } from 'react';
import { Icon } from '../icons/icon.tsx';
import styles from './input_field.module.css';

const ICON_SIZE = 24;

interface InputFieldProps extends Omit<ComponentProps<'input'>, 'placeholder'> {
  /** Lies in the empty field and moves onto its border when there is something to read in it. */
  readonly label?: string;
  readonly hint?: string;
  readonly leadingIcon?: string;
  /** At the end of the field: a button, mostly. */
  readonly trailing?: ReactNode;
  readonly errorText?: string;
}

/** A single line to type in. */
export function InputField(props: InputFieldProps) {
  const { label, hint, leadingIcon, trailing, errorText, className = '', ...others } = props;
  const ownId = useId();
  const id = others.id ?? ownId;
  const errorId = `${id}-error`;
  return (
    <div className={`${styles.field} ${className}`}>
      <div className={styles.box}>
        {leadingIcon && <Icon image={leadingIcon} size={ICON_SIZE} className={styles.icon} />}
        <div className={styles.content}>
          <input
            aria-invalid={errorText !== undefined}
            aria-describedby={errorText === undefined ? undefined : errorId}
            {...others}
            id={id}
            // Never empty: the label asks whether it is shown.
            placeholder={hint ?? ' '}
          />
          {label && <label htmlFor={id}>{label}</label>}
        </div>
        {trailing}
        <fieldset aria-hidden>
          <legend>{label}</legend>
        </fieldset>
      </div>
      {errorText && (
        <p id={errorId} className={styles.error}>
          {errorText}
        </p>
      )}
    </div>
  );
}
