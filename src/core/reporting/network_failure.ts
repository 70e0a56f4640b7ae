const PHRASES = [
  'Failed host lookup',
  'No address associated with hostname',
  'nodename nor servname provided',
  'No such host is known',
  'SocketException',
  'Connection refused',
  'Connection reset',
  'Software caused connection abort',
  'Connection closed before full header',
  // The host's own words for a server that can't be reached.
  'Connecting took longer than',
];
const LOOKUP_ERROR_NUMBER = /errno = (?:7|8|11001)(?!\d)/;
const CONNECTION_CODES = new Set([
  'ENOTFOUND',
  'EAI_AGAIN',
  'ECONNREFUSED',
  'ECONNRESET',
  'ECONNABORTED',
  'EHOSTUNREACH',
  'EHOSTDOWN',
  'ENETUNREACH',
  'ENETDOWN',
  'ENETRESET',
  'ENOTCONN',
  'EPIPE',
  'ETIMEDOUT',
  'UND_ERR_SOCKET',
]);
const CODE_IN_TEXT = /\b(?:E[A-Z]{4,}|EAI_AGAIN)\b/g;
/** Has the code of a lost connection, but is a failed handshake. */
const HANDSHAKE_CUT_OFF = 'before secure TLS connection was established';
const MAX_CAUSES = 8;

/** Whether the network is away, as far as the error's text tells: no fault of ours, so not reported. */
export function isNetworkFailure(error: unknown): boolean {
  const failure = causeOfFetch(error);
  const text = String(failure);
  if (text.includes(HANDSHAKE_CUT_OFF)) return false;
  if (isConnectionError(failure) || PHRASES.some((phrase) => text.includes(phrase))) return true;
  if (text.includes('OS Error') && LOOKUP_ERROR_NUMBER.test(text)) return true;
  return text.match(CODE_IN_TEXT)?.some((code) => CONNECTION_CODES.has(code)) ?? false;
}

/** Whether this is the error of a connection that could not be made or was lost, TLS aside. */
export function isConnectionError(error: unknown): boolean {
  const failure = causeOfFetch(error);
  return (
    failure instanceof Error &&
    'code' in failure &&
    CONNECTION_CODES.has(String(failure.code)) &&
    !failure.message.includes(HANDSHAKE_CUT_OFF)
  );
}

/** "fetch failed" says nothing by itself. */
export function causeOfFetch(error: unknown): unknown {
  let failure = error;
  for (let depth = 0; depth < MAX_CAUSES; depth++) {
    if (!(failure instanceof TypeError) || failure.message !== 'fetch failed') break;
    if (failure.cause === undefined) break;
    failure = failure.cause;
  }
  return failure;
}
