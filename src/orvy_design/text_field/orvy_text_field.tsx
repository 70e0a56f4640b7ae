import { useId, type ComponentProps } from 'react';
import type { ElementFocusNode } from '../../tv_focus/elements/element_focus_node.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { bringIntoSight } from '../layout/bring_into_sight.ts';
import styles from './orvy_text_field.module.css';
import { PlainTextField } from './plain_text_field.tsx';
import { TvTextField } from './tv_text_field.tsx';

/** As `<input>` has them. */
type InputProps = Pick<
  ComponentProps<'input'>,
  'id' | 'inputMode' | 'autoCapitalize' | 'autoComplete' | 'enterKeyHint'
>;

export interface OrvyTextFieldProps extends InputProps {
  readonly value: string;
  readonly onChanged: (text: string) => void;
  readonly label?: string;
  /** For a field whose name stands elsewhere on the page. */
  readonly spokenName?: string;
  /** Lies in the empty field. */
  readonly hint?: string;
  /** For a password. */
  readonly obscureText?: boolean;
  readonly prefixIcon?: string;
  readonly errorText?: string | undefined;
  /** Stands below the field while there is no error. */
  readonly helperText?: string;
  readonly autofocus?: boolean;
  readonly focusNode?: ElementFocusNode;
  /** For Enter on a keyboard; on a TV a button does it. */
  readonly onSubmitted?: (text: string) => void;
  /** Names the field for the focus and for tests, like "xtream:name". */
  readonly fieldKey?: string;
}

/** A line to type in, with any keyboard and with a remote control. */
export function OrvyTextField(props: OrvyTextFieldProps) {
  const { label, spokenName = label, errorText, helperText } = props;
  const ownId = useId();
  const { id = ownId } = props;
  const Field = useIsTvLayout() ? TvTextField : PlainTextField;
  return (
    <div className={styles.field}>
      {label && (
        <label htmlFor={id} className={styles.label} aria-hidden>
          {label}
        </label>
      )}
      <Field {...props} id={id} label={spokenName} />
      {errorText ? (
        <p ref={bringIntoSight} className={styles.error} role="alert">
          {errorText}
        </p>
      ) : (
        helperText && <p className={styles.helper}>{helperText}</p>
      )}
    </div>
  );
}
