import { provider } from '../../../platform/providers/providers.ts';
import { builtInTextField } from '../on_screen_keyboard/built_in_text_field.tsx';
import type { NativeTextField } from './native_text_field.ts';

/** Our own; a TV system with a text field and keyboard of its own puts them in its place. */
export const nativeTextFieldProvider = provider<NativeTextField>(() => builtInTextField);
