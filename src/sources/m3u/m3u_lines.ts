import { SourceHttpStatusError } from '../../app/errors/source_exception.ts';
import type { Address } from '../../platform/address/address.ts';
import type { HostHttp, HttpResponse } from '../../platform/host/http.ts';
import { dropBody } from '../../platform/http/read_body.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import { textLines } from './text_lines.ts';

/** Downloads a playlist of any length; its lines come in lists, as many as just arrived. */
export async function* m3uLines(
  http: HostHttp,
  address: Address,
  { userAgent, timeoutMs }: SourceRequestOptions,
): AsyncGenerator<readonly string[]> {
  const response = await http.send({
    url: address.toString(),
    headers: { 'user-agent': userAgent },
    limits: { connectMs: timeoutMs, headMs: timeoutMs, chunkMs: timeoutMs },
    gzip: true,
    ownConnection: true,
  });
  if (response.status < 200 || response.status > 299) {
    await dropBody(response);
    throw new SourceHttpStatusError(response.status);
  }
  yield* textLines(chunksOf(response));
}

/** Leaving the loop early closes the connection. */
async function* chunksOf({ body }: HttpResponse): AsyncGenerator<Uint8Array> {
  const reader = body.getReader();
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      yield value;
    }
  } finally {
    // Does nothing once the body has ended.
    await reader.cancel().catch(() => {});
  }
}
