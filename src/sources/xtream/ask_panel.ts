import { SourceHttpStatusError } from '../../app/errors/source_exception.ts';
import { scrubUrl } from '../../app/reporting/redaction/log_address.ts';
import { logRedactor } from '../../app/reporting/redaction/log_redactor.ts';
import { Address } from '../../platform/address/address.ts';
import type { HostHttp, HttpResponse } from '../../platform/host/http.ts';
import { dropBody } from '../../platform/http/read_body.ts';

const LONGEST_RETRY_AFTER_S = 30;
const WHOLE_NUMBER = /^[+-]?\d+$/;

/** Plain data, so that a job can be asked to send it. */
export type PanelRequest = {
  readonly url: string;
  readonly userAgent: string;
  /** For each waiting step. */
  readonly timeoutMs: number;
};

export interface PanelRequestOptions {
  /** Until the end of the body. */
  readonly totalMs?: number;
  readonly ownConnection?: boolean;
  readonly signal?: AbortSignal;
}

/** The answer of a panel, its body still to be read; a status that means no success is an error. */
export async function askPanel(
  http: HostHttp,
  { url, userAgent, timeoutMs }: PanelRequest,
  { totalMs, ownConnection, signal }: PanelRequestOptions = {},
): Promise<HttpResponse> {
  const response = await http.send(
    {
      url,
      headers: { 'user-agent': userAgent },
      limits: { connectMs: timeoutMs, headMs: timeoutMs, chunkMs: timeoutMs, totalMs },
      gzip: true,
      ownConnection,
    },
    signal,
  );
  if (response.status >= 200 && response.status <= 299) return response;
  await dropBody(response);
  throw new SourceHttpStatusError(response.status, {
    address: addressForLogs(url),
    retryAfterMs: retryAfterMsOf(response.headers['retry-after']),
  });
}

function addressForLogs(url: string): string {
  const address = Address.parse(url);
  return address ? scrubUrl(address) : logRedactor(url);
}

/** Dates are not understood. */
function retryAfterMsOf(header = ''): number | undefined {
  const seconds = header.trim();
  if (!WHOLE_NUMBER.test(seconds)) return undefined;
  return 1000 * Math.min(Math.max(Number(seconds), 0), LONGEST_RETRY_AFTER_S);
}
