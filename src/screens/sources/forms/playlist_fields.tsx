/*
 * Draws the address and name fields of a playlist, with room between them for remarks about the
 * address. It keeps no texts itself: an edit hands the caller a new value, which is expected back
 * through `value`.
 */
import type { ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { TypedPlaylist } from '../../../indexing/editing/typed_source.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useEmptyFieldText } from './use_empty_field_text.ts';

interface PlaylistFieldsProps {
  readonly value: TypedPlaylist;
  /**
   * Gets both texts, the one that wasn't edited being copied from `value`.
   */
  readonly onChanged: (value: TypedPlaylist) => void;
  /**
   * Lets an empty address say that it is needed. The name never does, so it can be left out.
   */
  readonly isIncomplete: boolean;
  /** Enter in the field of the address; the same as in the other, when absent. */
  readonly onAddressEntered?: () => void;
  readonly onSubmitted: () => void;
  /** What there is to say about the address. */
  readonly children?: ReactNode;
}

export function PlaylistFields(props: PlaylistFieldsProps) {
  const { value, isIncomplete, onChanged, onSubmitted, children } = props;
  const { sourcePages: words } = useTexts();
  // The error text is worked out on each render, so it goes away as soon as something is typed.
  const emptyText = useEmptyFieldText(isIncomplete);
  return (
    <>
      <OrvyTextField
        fieldKey="m3u:url"
        autofocus
        label={words.playlistUrl}
        hint="http://"
        inputMode="url"
        autoCapitalize="none"
        enterKeyHint="go"
        value={value.playlistUrl}
        errorText={emptyText(value.playlistUrl)}
        onChanged={(playlistUrl) => onChanged({ ...value, playlistUrl })}
        onSubmitted={props.onAddressEntered ?? onSubmitted}
      />
      {children}
      <OrvyTextField
        fieldKey="m3u:name"
        label={words.name}
        enterKeyHint="go"
        value={value.name}
        onChanged={(name) => onChanged({ ...value, name })}
        onSubmitted={onSubmitted}
      />
    </>
  );
}
