import { XtreamResponseError } from '../../../core/errors/source_exception.ts';
import type { Host } from '../../../platform/host/host.ts';
import type { HostHttp } from '../../../platform/host/http.ts';
import { withinBytes } from '../../../platform/http/read_body.ts';
import { defineJob } from '../../../platform/jobs/job.ts';
import { runInTurns } from '../../../platform/jobs/run_in_turns.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { chunksOf } from '../../../platform/streams/chunks_of.ts';
import {
  MAX_DOCUMENT_BYTES,
  MAX_DOCUMENT_MS,
  type SourceRequest,
} from '../../adapters/ask_source.ts';
import { askPanel } from './ask_panel.ts';
import { JsonArrayStreamSplitter } from './json_array_stream_splitter.ts';
import { objectsIn } from './objects_in.ts';
import { emptyAnswer, invalidFormat, refusalIn } from './response_errors.ts';

/** How the body of a list without objects may look: nothing is no answer, other texts are complaints. */
const EMPTY_LIST = /^\s*(\[\s*\]|(\[.*\]|null)\s*$)/s;
const ENOUGH_TO_TELL = 1000;

const decoder = new TextDecoder();

/** Reads a list of any length, and hands on its objects as they arrive. */
export async function* streamObjects(
  http: HostHttp,
  request: SourceRequest,
  signal?: AbortSignal,
): AsyncGenerator<readonly JsonObject[]> {
  for await (const piece of piecesOfList(http, request, signal)) yield objectsIn(piece);
}

/** Only finds the objects: parsed ones would take longer to come back than their text. */
export const xtreamJsonList = defineJob(
  'xtream-json-list',
  async (host, request: SourceRequest, deliver: (piece: Uint8Array) => void, signal) => {
    for await (const piece of piecesOfList(host.http, request, signal)) deliver(piece);
  },
);

/** Reads a whole list, with a job for all but the parsing, which takes many short turns. */
export async function readObjects(
  host: Pick<Host, 'jobs'>,
  request: SourceRequest,
): Promise<readonly JsonObject[]> {
  const objects: JsonObject[] = [];
  await runInTurns(host, xtreamJsonList, request, {
    signal: AbortSignal.timeout(request.timeoutMs),
    onPiece(piece) {
      for (const object of objectsIn(piece)) objects.push(object);
    },
  });
  return objects;
}

async function* piecesOfList(
  http: HostHttp,
  request: SourceRequest,
  signal?: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const { body } = await askPanel(http, request, {
    ownConnection: true,
    totalMs: MAX_DOCUMENT_MS,
    signal,
  });
  const pieces: Uint8Array[] = [];
  const splitter = new JsonArrayStreamSplitter((piece) => pieces.push(piece));
  let opening = '';
  let isEmpty = true;
  for await (const chunk of withinBytes(MAX_DOCUMENT_BYTES, chunksOf(body))) {
    if (opening.length < ENOUGH_TO_TELL) opening += decoder.decode(chunk);
    splitter.add(chunk);
    if (pieces.length > 0) isEmpty = false;
    yield* pieces.splice(0);
    if (splitter.done) break;
  }
  checkEnding(splitter);
  if (isEmpty && opening.trim() === '') throw emptyAnswer();
  if (isEmpty && !EMPTY_LIST.test(opening)) throw invalidFormat();
}

function checkEnding(splitter: JsonArrayStreamSplitter): void {
  if (splitter.looksLikeHtml) throw invalidFormat();
  if (splitter.singleObject) {
    const [object] = splitter.singleObjectPiece ? objectsIn(splitter.singleObjectPiece) : [];
    if (object) throw refusalIn(object);
    throw new XtreamResponseError('Xtream response was a JSON object that never closed.');
  }
  if (splitter.inArray && !splitter.arrayClosed) {
    throw new XtreamResponseError('Xtream response ended before the JSON array was closed.');
  }
}
