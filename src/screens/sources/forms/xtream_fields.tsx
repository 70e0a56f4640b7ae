/*
 * Draws the server, username, password and name fields of an Xtream account. Enter leads from the
 * server to the username and on to the password, and submits from there or from the name. The
 * texts belong to the caller, which gets a complete new value with each edit.
 */
import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { TypedXtreamAccount } from '../../../indexing/editing/typed_source.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { useEmptyFieldText } from './use_empty_field_text.ts';

interface XtreamFieldsProps {
  readonly value: TypedXtreamAccount;
  /**
   * Lets empty fields say that they are needed, except for the name, which may stay empty.
   */
  readonly isIncomplete: boolean;
  readonly onChanged: (value: TypedXtreamAccount) => void;
  readonly onSubmitted: () => void;
}

export function XtreamFields({ value, isIncomplete, onChanged, onSubmitted }: XtreamFieldsProps) {
  const { sourcePages: words } = useTexts();
  const emptyText = useEmptyFieldText(isIncomplete);
  // Made by a function given to `useState`, so the same node lasts from render to render and
  // `focus()` acts on the one that the field was given.
  const [username] = useState(() => new ElementFocusNode('xtream:username'));
  const [password] = useState(() => new ElementFocusNode('xtream:password'));
  // `set('username')('bob')` calls `onChanged` with a copy of `value` in which only `username` has
  // become `bob`.
  const set = (field: keyof TypedXtreamAccount) => (text: string) =>
    onChanged({ ...value, [field]: text });
  return (
    <>
      <OrvyTextField
        fieldKey="xtream:url"
        autofocus
        label={words.serverUrl}
        hint="http://"
        inputMode="url"
        autoCapitalize="none"
        enterKeyHint="next"
        value={value.baseUrl}
        errorText={emptyText(value.baseUrl)}
        onChanged={set('baseUrl')}
        onSubmitted={() => username.focus()}
      />
      <OrvyTextField
        fieldKey="xtream:username"
        label={words.username}
        autoCapitalize="none"
        enterKeyHint="next"
        value={value.username}
        errorText={emptyText(value.username)}
        focusNode={username}
        onChanged={set('username')}
        onSubmitted={() => password.focus()}
      />
      <OrvyTextField
        fieldKey="xtream:password"
        label={words.password}
        obscureText
        enterKeyHint="go"
        value={value.password}
        errorText={emptyText(value.password)}
        focusNode={password}
        onChanged={set('password')}
        onSubmitted={onSubmitted}
      />
      <OrvyTextField
        fieldKey="xtream:name"
        label={words.name}
        enterKeyHint="go"
        value={value.name}
        onChanged={set('name')}
        onSubmitted={onSubmitted}
      />
    </>
  );
}
