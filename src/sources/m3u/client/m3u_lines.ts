import { SourceHttpStatusError } from '../../../core/errors/source_exception.ts';
import type { Address } from '../../../platform/address/address.ts';
import type { HostHttp } from '../../../platform/host/http.ts';
import { dropBody, withinBytes } from '../../../platform/http/read_body.ts';
import { chunksOf } from '../../../platform/streams/chunks_of.ts';
import { textLines } from '../../../platform/streams/text_lines.ts';
import { askSource, MAX_DOCUMENT_BYTES, MAX_DOCUMENT_MS } from '../../adapters/ask_source.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';

/** Downloads a playlist of any length; its lines come in lists, as many as just arrived. */
export async function* m3uLines(
  http: HostHttp,
  address: Address,
  { userAgent, timeoutMs }: SourceRequestOptions,
): AsyncGenerator<readonly string[]> {
  const request = { url: address.toString(), userAgent, timeoutMs };
  const response = await askSource(http, request, {
    ownConnection: true,
    totalMs: MAX_DOCUMENT_MS,
  });
  if (response.status < 200 || response.status > 299) {
    await dropBody(response);
    throw new SourceHttpStatusError(response.status);
  }
  yield* textLines(withinBytes(MAX_DOCUMENT_BYTES, chunksOf(response.body)));
}
