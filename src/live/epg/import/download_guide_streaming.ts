/*
 * Downloads a guide over HTTP and stores it in one pass. The chunks run through a chain of
 * generators that name a stall, count bytes, unpack gzip, cap the size and feed the XML parser,
 * whose programmes go to `storeGuideSnapshot`. As that pulls the chain, a slow database also slows
 * the reading.
 */
import type { HostHttp, HttpResponse } from '../../../platform/host/http.ts';
import { dropBody, withinBytes } from '../../../platform/http/read_body.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { chunksOf } from '../../../platform/streams/chunks_of.ts';
import { MAX_DOCUMENT_BYTES, MAX_DOCUMENT_MS } from '../../../sources/adapters/ask_source.ts';
import type { GuideCollector } from '../xmltv/guide_collector.ts';
import type { GuideProgramme } from '../xmltv/guide_snapshot.ts';
import { XmlEventReader } from '../xmltv/xml_event_reader.ts';
import { XmltvEventParser } from '../xmltv/xmltv_event_parser.ts';
import { GuideHttpError } from './guide_errors.ts';
import type { GuideJobRequest, GuideJobResult, GuideProgress } from './guide_job.ts';
import { sniffGzipStream } from './gzip_layers.ts';
import { storeGuideSnapshot } from './store_guide_snapshot.ts';

const STEP_MS = 20_000;
const LIMITS = {
  connectMs: STEP_MS,
  headMs: STEP_MS,
  chunkMs: STEP_MS,
  totalMs: MAX_DOCUMENT_MS,
};
const PROGRESS_STEP_BYTES = 1024 * 1024;

interface GuideDownloadRequest extends GuideJobRequest {
  readonly userAgent: string;
}

/** Reads a guide while it arrives, so that its size doesn't matter, and stores it. */
export const downloadGuideStreaming = defineJob(
  'epg-download',
  (
    host,
    request: GuideDownloadRequest,
    tell: (progress: GuideProgress) => void,
    signal,
  ): Promise<GuideJobResult> =>
    storeGuideSnapshot(host, request, async function* (collector) {
      const response = await askForGuide(host.http, request, signal);
      // A header that is absent, unreadable or 0 leaves the total undefined.
      const totalBytes = Number(response.headers['content-length']) || undefined;
      // Counted before unpacking, so that the number can be compared with `content-length`.
      const received = countBytes(bodyOf(response), (receivedBytes) =>
        tell({ receivedBytes, totalBytes, programmeCount: collector.programmeCount }),
      );
      // The cap lies behind the unpacking and so counts unpacked bytes: a small packed file can
      // still exceed it.
      yield* readGuide(withinBytes(MAX_DOCUMENT_BYTES, sniffGzipStream(received)), collector);
    }),
);

async function askForGuide(
  http: HostHttp,
  { address, userAgent }: GuideDownloadRequest,
  signal: AbortSignal,
): Promise<HttpResponse> {
  const headers = { 'user-agent': userAgent, 'accept-encoding': 'gzip' };
  const response = await http.send(
    { url: address, headers, limits: LIMITS, ownConnection: true, givesWay: true },
    signal,
  );
  const { status } = response;
  if (status >= 200 && status <= 299) return response;
  await dropBody(response);
  throw new GuideHttpError(status);
}

async function* bodyOf({ body }: HttpResponse): AsyncGenerator<Uint8Array, void> {
  try {
    yield* chunksOf(body);
  } catch (error) {
    const isStall = error instanceof Error && error.name === 'TimeoutError';
    // The name stays `TimeoutError`, by which the failure is still classed as a time-out; the new
    // text tells a stall in the body from other time-outs.
    throw isStall ? new DOMException('EPG_STREAM_STALL', 'TimeoutError') : error;
  }
}

async function* countBytes(
  chunks: AsyncGenerator<Uint8Array, void>,
  tell: (count: number) => void,
): AsyncGenerator<Uint8Array, void> {
  let count = 0;
  let told = 0;
  for await (const chunk of chunks) {
    yield chunk;
    count += chunk.length;
    // With chunks of 400 KiB, the third brings the count to 1200 KiB and is told, and the next
    // report comes at 2400 KiB. A rest below the step isn't told.
    if (count - told < PROGRESS_STEP_BYTES) continue;
    told = count;
    tell(count);
  }
}

async function* readGuide(
  chunks: AsyncGenerator<Uint8Array>,
  collector: GuideCollector,
): AsyncGenerator<readonly GuideProgramme[], void> {
  const reader = new XmlEventReader(new XmltvEventParser(collector));
  for await (const chunk of chunks) {
    reader.write(chunk);
    // Handing programmes over after each chunk keeps them from piling up in the collector.
    yield collector.takeProgrammes();
  }
  reader.end();
}
