import type { ReactNode } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { TypedPlaylist } from '../../../indexing/editing/typed_source.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';

interface PlaylistFieldsProps {
  readonly value: TypedPlaylist;
  readonly onChanged: (value: TypedPlaylist) => void;
  readonly onSubmitted: () => void;
  /** What there is to say about the address. */
  readonly children?: ReactNode;
}

export function PlaylistFields({ value, onChanged, onSubmitted, children }: PlaylistFieldsProps) {
  const { sourcePages: words } = useTexts();
  const isTv = useIsTvLayout();
  return (
    <>
      <OrvyTextField
        fieldKey="m3u:url"
        autofocus={isTv}
        label={words.playlistUrl}
        hint="http://"
        inputMode="url"
        autoCapitalize="none"
        enterKeyHint="next"
        value={value.playlistUrl}
        onChanged={(playlistUrl) => onChanged({ ...value, playlistUrl })}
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
