/*
 * Gives a file as an answer: whole without a range it can read, as a 206 slice with one, and as a
 * bare 416 when the range holds no byte.
 */
import type { Answer, ReceivedRequest } from './stand_in_server.ts';

/** A file as servers give it, also in parts, so that a player can seek. */
export function fileAnswer(request: ReceivedRequest, content: Buffer, type: string): Answer {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes' };
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '') ?? [];
  if (!from && !to) return { headers, body: content };
  // Without a first number the count runs from the end: "bytes=-200" of 1000 bytes gives 800 to
  // 999.
  const start = from ? Number(from) : Math.max(0, content.length - Number(to));
  const end = from && to ? Math.min(Number(to), content.length - 1) : content.length - 1;
  if (start > end) {
    return { status: 416, headers: { ...headers, 'content-range': `bytes */${content.length}` } };
  }
  return {
    status: 206,
    headers: { ...headers, 'content-range': `bytes ${start}-${end}/${content.length}` },
    body: content.subarray(start, end + 1),
  };
}
