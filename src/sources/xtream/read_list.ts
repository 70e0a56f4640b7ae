import { XtreamResponseError } from '../../app/errors/source_exception.ts';
import type { Host } from '../../platform/host/host.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { defineJob } from '../../platform/jobs/job.ts';
import { runInTurns } from '../adapters/run_in_turns.ts';
import { askPanel, type PanelRequest } from './ask_panel.ts';
import { JsonArrayStreamSplitter } from './json_array_stream_splitter.ts';
import { objectsIn } from './objects_in.ts';
import { invalidFormat, refusalIn } from './response_errors.ts';

/** Reads a list of any length, and hands on its objects as they arrive. */
export async function* streamObjects(
  http: HostHttp,
  request: PanelRequest,
): AsyncGenerator<readonly JsonObject[]> {
  for await (const piece of piecesOfList(http, request)) yield objectsIn(piece);
}

/** Only finds the objects: parsed ones would take longer to come back than their text. */
export const xtreamJsonList = defineJob(
  'xtream-json-list',
  async (host, request: PanelRequest, deliver: (piece: Uint8Array) => void, signal) => {
    for await (const piece of piecesOfList(host.http, request, signal)) deliver(piece);
  },
);

/** Reads a whole list, with a job for all but the parsing, which takes many short turns. */
export async function readObjects(
  host: Pick<Host, 'jobs'>,
  request: PanelRequest,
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
  request: PanelRequest,
  signal?: AbortSignal,
): AsyncGenerator<Uint8Array> {
  const { body } = await askPanel(http, request, { ownConnection: true, signal });
  const reader = body.getReader();
  const pieces: Uint8Array[] = [];
  const splitter = new JsonArrayStreamSplitter((piece) => pieces.push(piece));
  try {
    while (!splitter.done) {
      const { done, value } = await reader.read();
      if (done) break;
      splitter.add(value);
      yield* pieces.splice(0);
    }
  } finally {
    // Does nothing once the body has ended.
    await reader.cancel().catch(() => {});
  }
  checkEnding(splitter);
}

/** An empty body is an empty list. */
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
