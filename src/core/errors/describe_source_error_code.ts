/*
 * Finds the message for a source error code, and goes by the error's own wording when the code
 * isn't known.
 */
import type { OrvyL10n } from '../texts/orvy_l10n.ts';
import type { ErrorDescription } from './error_description.ts';
import { detailText } from './error_text.ts';
import { sourceErrorMessage } from './source_error_message.ts';

export function describeSourceErrorCode(
  texts: OrvyL10n,
  code: string,
  message = '',
): ErrorDescription {
  const detail = detailText(message);
  const known = sourceErrorMessage(texts, code);
  if (known !== undefined) return { message: known, detail };
  // A blank message has no detail, so the pattern then runs on '' and the code ends as
  // sourceNotVerified.
  if (/playlist vide|empty playlist/i.test(detail ?? '')) {
    return { message: texts.sourceErrors.EMPTY_PLAYLIST, detail: undefined };
  }
  return { message: texts.errors.sourceNotVerified, detail };
}
