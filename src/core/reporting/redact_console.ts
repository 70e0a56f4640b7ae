import { isCredentialName, logRedactor } from './redaction/log_redactor.ts';
import { isPlainRecord, ownText } from './redaction/plain_record.ts';

const METHODS = [
  'debug',
  'dir',
  'dirxml',
  'error',
  'group',
  'groupCollapsed',
  'info',
  'log',
  'table',
  'trace',
  'warn',
] as const;
const PLACEHOLDER = /%[sdifoOcj%]/g;
const MAX_DEPTH = 4;

/** From now on every line of the console is one redacted text, whatever was handed to it. */
export function redactConsole(target: Console = console): void {
  for (const method of METHODS) {
    const print = target[method].bind(target);
    target[method] = (...values: unknown[]) => print(logRedactor(lineOf(values)));
  }
}

/** As the console would write it: a first text may hold places for the values behind it. */
function lineOf([first, ...values]: readonly unknown[]): string {
  if (typeof first !== 'string') return [first, ...values].map((value) => textOf(value)).join(' ');
  const text = first.replace(PLACEHOLDER, (place) => {
    if (place === '%%') return values.length > 0 ? '%' : place;
    if (values.length === 0) return place;
    const value = values.shift();
    return place === '%c' ? '' : textOf(value);
  });
  return [text, ...values.map((value) => textOf(value))].join(' ');
}

function textOf(value: unknown, depth = 0): string {
  if (value instanceof Error) return errorText(value, depth);
  if (typeof value !== 'object' || value === null) return String(value);
  if (depth === MAX_DEPTH) return '…';
  if (value instanceof Map) return textOf(Object.fromEntries(value), depth);
  if (Array.isArray(value)) return `[${value.map((item) => innerText(item, depth)).join(', ')}]`;
  if (!isPlainRecord(value)) return ownText(value);
  const fields = Object.entries(value).map(([key, item]) => {
    const isSecret = typeof item === 'string' && isCredentialName(key);
    return `"${key}": ${isSecret ? '"***"' : innerText(item, depth)}`;
  });
  return `{${fields.join(', ')}}`;
}

/** Quotes are not escaped, or the redactor would not know a pair of name and secret any more. */
function innerText(item: unknown, depth: number): string {
  return typeof item === 'string' ? `"${item}"` : textOf(item, depth + 1);
}

/** The stack begins with name and message in some browsers only. */
function errorText(error: Error, depth: number): string {
  const head = String(error);
  const stack = error.stack ?? '';
  const text = stack.includes(error.message) ? stack : `${head}\n${stack}`;
  if (error.cause === undefined || depth === MAX_DEPTH) return text.trimEnd();
  return `${text.trimEnd()}\nCaused by: ${textOf(error.cause, depth + 1)}`;
}
