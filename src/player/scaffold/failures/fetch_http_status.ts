import type { HostHttp } from '../../../platform/host/http.ts';

const STEP_MS = 4000;
const LIMITS = { connectMs: STEP_MS, headMs: STEP_MS, chunkMs: STEP_MS };

/** The status with which a server refuses a stream; none when it doesn't, or says nothing. */
export async function fetchHttpStatus(
  http: HostHttp,
  url: string,
  headers: Readonly<Record<string, string>>,
): Promise<number | undefined> {
  if (!/^https?:/i.test(url)) return undefined;
  const hasRange = Object.keys(headers).some((name) => name.toLowerCase() === 'range');
  try {
    const { status, body } = await http.send({
      url,
      headers: hasRange ? headers : { ...headers, range: 'bytes=0-0' },
      limits: LIMITS,
      ownConnection: true,
    });
    await body.cancel();
    return status >= 400 ? status : undefined;
  } catch {
    return undefined;
  }
}
