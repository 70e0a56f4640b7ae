import { useTexts } from '../../../core/texts/use_texts.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';

interface AddonFieldProps {
  readonly value: string;
  readonly onChanged: (addonUrl: string) => void;
  readonly onSubmitted: () => void;
}

export function AddonField(props: AddonFieldProps) {
  const { sourcePages: words } = useTexts();
  const isTv = useIsTvLayout();
  return (
    <OrvyTextField
      {...props}
      fieldKey="addon:url"
      autofocus={isTv}
      label={words.addonUrl}
      hint="https://…/manifest.json"
      inputMode="url"
      autoCapitalize="none"
      enterKeyHint="go"
    />
  );
}
