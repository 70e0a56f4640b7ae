import { SourceHttpStatusError } from '../../../core/errors/source_exception.ts';
import { scrubUrl } from '../../../core/reporting/redaction/log_address.ts';
import { logRedactor } from '../../../core/reporting/redaction/log_redactor.ts';
import { Address } from '../../../platform/address/address.ts';
import type { HostHttp, HttpResponse } from '../../../platform/host/http.ts';
import { dropBody } from '../../../platform/http/read_body.ts';
import { type AskSourceOptions, askSource, type SourceRequest } from '../../adapters/ask_source.ts';
import { decimalInteger } from '../../adapters/decimal_integer.ts';

const LONGEST_RETRY_AFTER_S = 30;

/** The answer of a panel, its body still to be read; a status that means no success is an error. */
export async function askPanel(
  http: HostHttp,
  request: SourceRequest,
  options?: AskSourceOptions,
): Promise<HttpResponse> {
  const response = await askSource(http, request, options);
  if (response.status >= 200 && response.status <= 299) return response;
  await dropBody(response);
  throw new SourceHttpStatusError(response.status, {
    address: addressForLogs(request.url),
    retryAfterMs: retryAfterMsOf(response.headers['retry-after']),
  });
}

function addressForLogs(url: string): string {
  const address = Address.parse(url);
  return address ? scrubUrl(address) : logRedactor(url);
}

/** Dates are not understood. */
function retryAfterMsOf(header = ''): number | undefined {
  const seconds = decimalInteger(header.trim());
  return seconds === undefined
    ? undefined
    : 1000 * Math.min(Math.max(seconds, 0), LONGEST_RETRY_AFTER_S);
}
