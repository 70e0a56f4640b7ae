/*
 * Renders the text field for layouts other than TV, as a controlled input: each change goes to
 * onChanged, and the text shown is the value that comes back. Enter submits that value, and a
 * password gets a button that shows or hides it.
 */
import visibility from '@material-symbols/svg-400/rounded/visibility.svg';
import visibilityOff from '@material-symbols/svg-400/rounded/visibility_off.svg';
import { useState, type KeyboardEvent } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { IconButton } from '../controls/icon_button.tsx';
import { InputField } from '../controls/input_field.tsx';
import type { OrvyTextFieldProps } from './orvy_text_field.tsx';

export function PlainTextField(props: OrvyTextFieldProps) {
  const { value, onChanged, onSubmitted, obscureText = false } = props;
  const { keyboard: texts } = useTexts();
  // Concerns only how the input is drawn. Each mounted field starts out hidden, and without
  // obscureText the state has no effect.
  const [isRevealed, setIsRevealed] = useState(false);
  const submit = (event: KeyboardEvent) => {
    // An Enter that confirms a composition must not submit. Without onSubmitted the key keeps its
    // default action, and inside a form it does so in either case, so the form can still submit
    // itself.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || !onSubmitted) return;
    // In a dialog that closes now, the same key would press what gets the focus next.
    if (!event.currentTarget.closest('form')) event.preventDefault();
    // Passes the value of the latest render, not what the element holds, so the owner must store
    // each change it is told of.
    onSubmitted(value);
  };
  return (
    <InputField
      ref={props.focusNode?.attach}
      id={props.id}
      data-focus-id={props.fieldKey}
      type={obscureText && !isRevealed ? 'password' : 'text'}
      value={value}
      aria-label={props.label}
      aria-invalid={Boolean(props.errorText)}
      hint={props.hint}
      leadingIcon={props.prefixIcon}
      inputMode={props.inputMode}
      autoCapitalize={obscureText ? 'none' : props.autoCapitalize}
      autoComplete={props.autoComplete ?? 'off'}
      enterKeyHint={props.enterKeyHint}
      autoFocus={props.autofocus}
      spellCheck={false}
      onChange={({ target }) => onChanged(target.value)}
      onKeyDown={submit}
      trailing={
        obscureText && (
          <IconButton
            icon={isRevealed ? visibilityOff : visibility}
            iconSize={20}
            label={isRevealed ? texts.hidePassword : texts.showPassword}
            onPressed={() => setIsRevealed(!isRevealed)}
          />
        )
      }
    />
  );
}
