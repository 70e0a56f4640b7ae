import { useTexts } from '../../../core/texts/use_texts.ts';
import type { TypedXtreamAccount } from '../../../indexing/editing/typed_source.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';

interface XtreamFieldsProps {
  readonly value: TypedXtreamAccount;
  readonly onChanged: (value: TypedXtreamAccount) => void;
  readonly onSubmitted: () => void;
}

export function XtreamFields({ value, onChanged, onSubmitted }: XtreamFieldsProps) {
  const { sourcePages: words } = useTexts();
  const isTv = useIsTvLayout();
  const set = (field: keyof TypedXtreamAccount) => (text: string) =>
    onChanged({ ...value, [field]: text });
  return (
    <>
      <OrvyTextField
        fieldKey="xtream:url"
        autofocus={isTv}
        label={words.serverUrl}
        hint="http://"
        inputMode="url"
        autoCapitalize="none"
        enterKeyHint="next"
        value={value.baseUrl}
        onChanged={set('baseUrl')}
      />
      <OrvyTextField
        fieldKey="xtream:username"
        label={words.username}
        autoCapitalize="none"
        enterKeyHint="next"
        value={value.username}
        onChanged={set('username')}
      />
      <OrvyTextField
        fieldKey="xtream:password"
        label={words.password}
        obscureText
        enterKeyHint="next"
        value={value.password}
        onChanged={set('password')}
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
