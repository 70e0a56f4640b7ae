/*
 * Draws the one field that an addon needs, its address; the text stays with the caller, which gets
 * edits through `onChanged`.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import { useEmptyFieldText } from './use_empty_field_text.ts';

interface AddonFieldProps {
  readonly value: string;
  readonly onChanged: (addonUrl: string) => void;
  readonly isIncomplete: boolean;
  readonly onSubmitted: () => void;
}

/**
 * `isIncomplete` is taken out because the other props are spread onto the text field, which gets
 * an error text in its place.
 */
export function AddonField({ isIncomplete, ...props }: AddonFieldProps) {
  const { sourcePages: words } = useTexts();
  const emptyText = useEmptyFieldText(isIncomplete);
  return (
    <OrvyTextField
      {...props}
      fieldKey="addon:url"
      autofocus
      errorText={emptyText(props.value)}
      label={words.addonUrl}
      hint="https://…/manifest.json"
      inputMode="url"
      autoCapitalize="none"
      enterKeyHint="go"
    />
  );
}
