/*
 * Looks up the translated message of a source error code, with or without a default for unknown
 * codes.
 */
import type { OrvyL10n } from '../texts/orvy_l10n.ts';

/** None for a code that isn't known. */
export function sourceErrorMessage(texts: OrvyL10n, code: string | undefined): string | undefined {
  if (code === undefined) return undefined;
  const messages: Readonly<Record<string, string>> = texts.sourceErrors;
  // Own keys only: a code such as "toString" would otherwise find what objects inherit.
  if (Object.hasOwn(messages, code)) return messages[code];
  // A status without a text of its own, say HTTP_418, still gets the general refusal.
  return code.startsWith('HTTP_') ? texts.otherSourceErrors.requestRefused : undefined;
}

export function sourceErrorMessageOrDefault(texts: OrvyL10n, code: string | undefined): string {
  return sourceErrorMessage(texts, code?.trim()) ?? texts.otherSourceErrors.readingFailed;
}
