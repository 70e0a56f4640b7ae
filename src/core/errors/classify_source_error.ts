/*
 * Turns whatever a source threw into one short code. Typed errors answer first, then full disks,
 * timeouts and parse errors; only what is left is searched as text, and `NETWORK_ERROR` remains
 * when nothing fits. Statuses go through one function, whether they come as numbers or inside a
 * text.
 */
import { errorText } from './error_text.ts';
import { isDiskFull } from './is_disk_full.ts';
import { isTimeout } from './is_timeout.ts';
import { SourceException, SourceHttpStatusError } from './source_exception.ts';

const CODE_IN_TEXT = /SourceException\((\w+)\)/;
const HTTP_CODE = /^HTTP_(\d{3})$/;
/** This runtime's codes and phrases, and those of native parts. */
const CODES_BY_TEXT: readonly (readonly [RegExp, string])[] = [
  [/\bBODY_TOO_LARGE\b/, 'PAYLOAD_TOO_LARGE'],
  [/EmptyLiveIndexReplaceException/, 'NO_CHANNELS'],
  [/TimeoutException|TimeoutError/, 'TIMEOUT'],
  [
    /Failed host lookup|nodename nor servname|No address associated with hostname|Name or service not known|No such host is known|\bENOTFOUND\b|\bEAI_AGAIN\b/,
    'HOST_NOT_FOUND',
  ],
  [
    /HandshakeException|CERTIFICATE_VERIFY_FAILED|TlsException|BadCertificate|\bCERT_|_CERT\b|_CERT_|_SIGNATURE\b|\bERR_(?:TLS|SSL)_|\bEPROTO\b|secure TLS connection/,
    'CERTIFICATE_ERROR',
  ],
  [
    /FormatException|SyntaxError|\bZ_(?:DATA|BUF)_ERROR\b|\bERR_ENCODING_|\bBODY_NOT_/,
    'INVALID_RESPONSE',
  ],
];

/** The code that says why a source failed, whatever the error. */
export function classifySourceError(error: unknown): string {
  if (error instanceof SourceHttpStatusError) return codeForStatus(error.status);
  if (error instanceof SourceException) return error.code;
  if (isDiskFull(error)) return 'DISK_FULL';
  if (isTimeout(error)) return 'TIMEOUT';
  if (error instanceof SyntaxError || error instanceof URIError) return 'INVALID_RESPONSE';
  const text = `${errorText(error)} ${codeOf(error)}`;
  // An error may reach here as mere text: "Job: SourceException(HTTP_429)" yields `HTTP_429`, then
  // 429 and `CONNECTION_LIMIT`. `HTTP_12345` hasn't three digits and stays as it is.
  const [, code] = CODE_IN_TEXT.exec(text) ?? [];
  if (code !== undefined) {
    const [, status] = HTTP_CODE.exec(code) ?? [];
    return status === undefined ? code : codeForStatus(Number(status));
  }
  // The first pattern that fits wins, so the order of the table counts.
  return CODES_BY_TEXT.find(([pattern]) => pattern.test(text))?.[1] ?? 'NETWORK_ERROR';
}

function codeForStatus(status: number): string {
  if (status === 401 || status === 403) return 'AUTH_FAILED';
  if (status === 404 || status === 410) return 'NOT_FOUND';
  // Panels have statuses of their own for too many connections.
  if ([429, 458, 884].includes(status)) return 'CONNECTION_LIMIT';
  // 503 becomes `SERVER_ERROR`, while 418 keeps its number as `HTTP_418`.
  return status >= 500 && status <= 599 ? 'SERVER_ERROR' : `HTTP_${status}`;
}

/**
 * An empty text adds nothing to the search when there is no code.
 */
function codeOf(error: unknown): string {
  return error instanceof Error && 'code' in error ? String(error.code) : '';
}
