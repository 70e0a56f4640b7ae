import type { HostHttp, HttpResponse } from '../../platform/host/http.ts';

/** What is read as it comes may be large, but must end: known playlists and guides stay far below. */
export const MAX_DOCUMENT_BYTES = 1024 ** 3;
export const MAX_DOCUMENT_MS = 3_600_000;

/** Plain data, so that a job can be asked to send it. */
export type SourceRequest = {
  readonly url: string;
  readonly userAgent: string;
  /** For each waiting step. */
  readonly timeoutMs: number;
};

export interface AskSourceOptions {
  /** Until the end of the body. */
  readonly totalMs?: number;
  readonly ownConnection?: boolean;
  readonly signal?: AbortSignal;
}

/** The answer of one of the user's servers, whatever its status, its body still to be read. */
export function askSource(
  http: HostHttp,
  { url, userAgent, timeoutMs }: SourceRequest,
  { totalMs, ownConnection, signal }: AskSourceOptions = {},
): Promise<HttpResponse> {
  const limits = { connectMs: timeoutMs, headMs: timeoutMs, chunkMs: timeoutMs, totalMs };
  const headers = { 'user-agent': userAgent };
  return http.send({ url, headers, limits, gzip: true, ownConnection }, signal);
}
