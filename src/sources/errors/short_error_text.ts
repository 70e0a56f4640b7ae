import { errorText } from '../../core/errors/error_text.ts';
import { logRedactor } from '../../core/reporting/redaction/log_redactor.ts';

const MAX_LENGTH = 400;

/** What an error says of itself, without secrets, for logs and statuses. */
export function shortErrorText(error: unknown): string {
  const text = logRedactor(errorText(error).trim());
  return text.length > MAX_LENGTH ? `${text.slice(0, MAX_LENGTH)}…` : text;
}
