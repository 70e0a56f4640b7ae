/*
 * Offers an ordinary input as a text field that is driven over a channel within the page. Commands
 * from the app reach one handler, which finds the editor by its instance id and lets it act on the
 * input. What people type goes the other way, from the editor through report to the app. OK on the
 * input opens the keyboard on the screen, which works on the same editor.
 */
import { useCallback, useEffect, useState, type KeyboardEvent } from 'react';
import { createPageChannel } from '../../../platform/channels/page_channel.ts';
import type { PlainData } from '../../../platform/host/plain_data.ts';
import { isJsonObject } from '../../../platform/json/json_object.ts';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { remoteKeyOf } from '../../../tv_focus/keys/remote_key.ts';
import type { NativeTextField, NativeTextFieldViewProps } from '../native/native_text_field.ts';
import styles from './built_in_text_field.module.css';
import { keyboardKind } from './keyboard_kind.tsx';
import { OnScreenKeyboard } from './on_screen_keyboard.tsx';
import { TextEditor } from './text_editor.ts';

const { app, native } = createPageChannel();
/**
 * Holds an editor only while its field is mounted; the effect below adds and removes it under the
 * instance id.
 */
const editors = new Map<unknown, TextEditor>();

native.setHandler((method, argument) => {
  if (isJsonObject(argument)) obey(method, argument);
  return null;
});

/** Stands in for the text field of a platform: an input, with keys on the screen to fill it. */
export const builtInTextField: NativeTextField = { View: BuiltInTextField, channel: app };

function BuiltInTextField(props: NativeTextFieldViewProps) {
  const { parameters, focusTarget, label, inputMode } = props;
  const { instanceId, obscureText } = parameters;
  const [editor] = useState(() => new TextEditor((text) => report(instanceId, text)));
  useEffect(() => {
    editors.set(instanceId, editor);
    return () => void editors.delete(instanceId);
  }, [instanceId, editor]);

  const { ref, ...focusEvents } = focusTarget;
  // Kept stable, because React calls a changed ref callback with null and then with the element
  // again, which would detach the editor and the focus target on each render.
  const attach = useCallback(
    (input: HTMLInputElement | null) => {
      ref(input);
      editor.attach(input);
    },
    [ref, editor],
  );
  const page = usePage();
  const openKeyboard = () =>
    page?.router.showLayer(
      (close) => (
        <OnScreenKeyboard {...{ editor, label, obscureText, inputMode }} onClose={close} />
      ),
      { kind: keyboardKind, barrierColor: '#00000066', placeItems: 'end stretch' },
    );
  return (
    <input
      {...focusEvents}
      ref={attach}
      className={styles.input}
      type={obscureText ? 'password' : 'text'}
      aria-label={label}
      autoComplete="off"
      autoCapitalize="none"
      spellCheck={false}
      onInput={editor.reportTyped}
      onKeyDown={(event) => takeKey(event, () => void openKeyboard())}
    />
  );
}

function takeKey(event: KeyboardEvent, openKeyboard: () => void): void {
  // The first step of the cursor comes over the channel, when the key is let go.
  if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') {
    // Only the first press is stopped; repeats move the input's own cursor. An arrow held for
    // three repeats gives three steps here and one more when it is let go, four in all.
    if (!event.repeat) event.preventDefault();
    return;
  }
  // A space must stay a character to type, even where it counts as select. During composition, OK
  // belongs to the input method.
  const isOk = remoteKeyOf(event) === 'select' && event.key !== ' ';
  if (!isOk || event.nativeEvent.isComposing) return;
  event.preventDefault();
  event.stopPropagation();
  // Repeats are swallowed as well, but a key held down opens the keyboard only once.
  if (!event.repeat) openKeyboard();
}

/**
 * Commands for an id without a mounted field are dropped, and so are those whose text or direction
 * has the wrong form.
 */
function obey(method: string, details: Readonly<Record<string, PlainData | undefined>>): void {
  const editor = editors.get(details['instanceId']);
  if (!editor) return;
  const { text, direction } = details;
  if (method === 'setText' && typeof text === 'string') editor.setText(text);
  if (method === 'requestFocus') editor.focus();
  if (method === 'clearFocus') editor.blur();
  if (method === 'moveCursor' && (direction === 'left' || direction === 'right')) {
    editor.moveCursor(direction);
  }
}

function report(instanceId: number, text: string): void {
  native.invoke('onTextChanged', { instanceId, text }).catch(() => {
    // The field has just gone.
  });
}
