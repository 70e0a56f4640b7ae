import type { HostHttp } from '../../../platform/host/http.ts';
import { dropBody, readBytes } from '../../../platform/http/read_body.ts';
import { GuideHttpError } from './guide_errors.ts';
import { gunzipBytes, isGzipBytes } from './gzip_layers.ts';

const LIMIT_MS = 20_000;
const LIMITS = { connectMs: LIMIT_MS, headMs: LIMIT_MS, chunkMs: LIMIT_MS, totalMs: LIMIT_MS };

/** The text of a guide whose address is none of the web's. */
export async function fetchGuideDocument(
  http: HostHttp,
  address: string,
  userAgent: string,
  signal?: AbortSignal,
): Promise<string> {
  const headers = { 'user-agent': userAgent };
  const response = await http.send({ url: address, headers, limits: LIMITS, gzip: true }, signal);
  if (response.status < 200 || response.status > 299) {
    await dropBody(response);
    throw new GuideHttpError(response.status);
  }
  const bytes = await readBytes(response);
  if (isGzipBytes(bytes)) return new TextDecoder().decode(await gunzipBytes(bytes));
  return decoderFor(response.headers['content-type']).decode(bytes);
}

/** As the server declares it; without a word from it, texts are in Latin-1 and JSON is in UTF-8. */
function decoderFor(contentType = ''): InstanceType<typeof TextDecoder> {
  const [, charset] = /charset\s*=\s*"?([^\s;"]+)/i.exec(contentType) ?? [];
  const usual = /\bjson\b/i.test(contentType) ? 'utf-8' : 'latin1';
  try {
    return new TextDecoder(charset ?? usual);
  } catch {
    // A name that nobody knows says nothing.
    return new TextDecoder(usual);
  }
}
