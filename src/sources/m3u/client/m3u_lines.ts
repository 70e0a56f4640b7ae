import { SourceHttpStatusError } from '../../../core/errors/source_exception.ts';
import { Address } from '../../../platform/address/address.ts';
import type { HostHttp } from '../../../platform/host/http.ts';
import { dropBody, withinBytes } from '../../../platform/http/read_body.ts';
import { chunksOf } from '../../../platform/streams/chunks_of.ts';
import { decodeLatin1, isLatin1 } from '../../../platform/streams/latin_1.ts';
import { linesIn, wholeLines } from '../../../platform/streams/text_lines.ts';
import { askSource, MAX_DOCUMENT_BYTES, MAX_DOCUMENT_MS } from '../../adapters/ask_source.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';

/** Lines of a playlist, as many as just arrived. */
export interface M3uLines {
  /** What its relative addresses are relative to. */
  readonly base?: Address;
  readonly asUtf8: readonly string[];
  /** The same lines; those that are no UTF-8 are read as Latin-1. */
  readonly lines: readonly string[];
}

/** Downloads a playlist of any length. */
export async function* m3uLines(
  http: HostHttp,
  address: Address,
  { userAgent, timeoutMs }: SourceRequestOptions,
): AsyncGenerator<M3uLines> {
  const request = { url: address.toString(), userAgent, timeoutMs };
  const response = await askSource(http, request, {
    ownConnection: true,
    totalMs: MAX_DOCUMENT_MS,
  });
  if (response.status < 200 || response.status > 299) {
    await dropBody(response);
    throw new SourceHttpStatusError(response.status);
  }
  const base = Address.parse(response.url);
  const decoder = new TextDecoder();
  for await (const bytes of wholeLines(withinBytes(MAX_DOCUMENT_BYTES, chunksOf(response.body)))) {
    const text = decoder.decode(bytes, { stream: true });
    const asUtf8 = linesIn(text);
    const lines = text.includes('\uFFFD')
      ? readEachLine(asUtf8, linesIn(decodeLatin1(bytes)))
      : asUtf8;
    yield { base, asUtf8, lines };
  }
}

/** Providers put playlists together from what others wrote. */
function readEachLine(asUtf8: readonly string[], asLatin1: readonly string[]): readonly string[] {
  return asUtf8.map((line, index) => {
    const other = asLatin1[index] ?? line;
    return isLatin1(line, other) ? other : line;
  });
}
