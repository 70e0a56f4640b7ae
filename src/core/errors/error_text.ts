import { logRedactor } from '../reporting/redaction/log_redactor.ts';

/** What an error says of itself. "Error: " in front of a plain one says nothing. */
export function errorText(error: unknown): string {
  return error instanceof Error && error.name === 'Error' ? error.message : String(error);
}

/** The same for people to read: without secrets, and none instead of an empty one. */
export function errorDetailText(error: unknown): string | undefined {
  return detailText(errorText(error));
}

export function detailText(text: string): string | undefined {
  return logRedactor(text.trim()) || undefined;
}
