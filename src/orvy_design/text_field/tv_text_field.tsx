/*
 * Keeps a controlled text value and a native field in step through one controller, made on the
 * first draw and kept while the component lives. Text reported by the controller goes up through
 * onChanged; the value prop comes back down through setText.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useFocusTarget } from '../../tv_focus/scope/use_focus_target.ts';
import { NativeTvTextField } from './native/native_tv_text_field.tsx';
import { TvTextFieldController } from './native/tv_text_field_controller.ts';
import styles from './orvy_text_field.module.css';
import type { OrvyTextFieldProps } from './orvy_text_field.tsx';

export function TvTextField(props: OrvyTextFieldProps) {
  const { value, onChanged, label = '', hint, obscureText = false, inputMode } = props;
  const [controller] = useState(() => new TvTextFieldController(value));
  const focusTarget = useFocusTarget({
    label: props.fieldKey ?? `OrvyTextField:${label}`,
    region: 'tv-page',
    autofocus: props.autofocus,
    focusNode: props.focusNode,
  });
  // Sees the latest value and onChanged, so the listener below needn't subscribe anew on each
  // draw.
  const change = useEffectEvent((text: string) => {
    // Text that already equals the prop is dropped, so an echo of setText wouldn't count as
    // typing.
    if (text !== value) onChanged(text);
  });
  useEffect(() => controller.listen((text) => change(text)), [controller]);
  useEffect(() => controller.setText(value), [controller, value]);
  return (
    <div className={styles.tv} data-focus-id={props.fieldKey}>
      <NativeTvTextField
        {...{ controller, focusTarget, obscureText, inputMode }}
        label={label || hint || ''}
      />
      {value === '' && hint && (
        <span className={styles.hint} aria-hidden>
          {hint}
        </span>
      )}
    </div>
  );
}
