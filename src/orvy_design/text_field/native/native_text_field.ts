import type { ComponentProps, ComponentType } from 'react';
import type { ChannelEnd } from '../../../platform/channels/page_channel.ts';
import type { useFocusTarget } from '../../../tv_focus/scope/use_focus_target.ts';

/** What a platform's own text field is made with. Colours are 32-bit numbers, alpha first. */
export interface NativeTextFieldParameters {
  readonly instanceId: number;
  readonly hint: string | null;
  readonly initialText: string | null;
  readonly obscureText: boolean;
  readonly maxLines: number;
  readonly backgroundColor: number;
  readonly textColor: number;
}

export interface NativeTextFieldViewProps {
  readonly parameters: NativeTextFieldParameters;
  /** For the element of the page that has the focus on behalf of the field. */
  readonly focusTarget: ReturnType<typeof useFocusTarget>;
  readonly label: string;
  readonly inputMode: ComponentProps<'input'>['inputMode'];
}

/**
 * The text field of a TV, which brings its own way of typing with a remote. The app calls "setText",
 * "requestFocus", "clearFocus" and "moveCursor" and hears "onTextChanged", each with the field's
 * "instanceId".
 */
export interface NativeTextField {
  readonly View: ComponentType<NativeTextFieldViewProps>;
  readonly channel: ChannelEnd;
}
