import { readFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { fileAnswer } from '../file_answer.ts';
import type { Answer, ReceivedRequest, StandInServer } from '../stand_in_server.ts';
import { endlessStream } from './endless_stream.ts';
import { picture } from './picture.ts';
import { playlistText } from './playlist.ts';

/** The length of the files that `make_files.sh` makes for live channels. */
const LOOP_SECONDS = 8;
const ENDING_SECONDS = 5;

// From the project's folder, because a built copy of this file lies elsewhere.
const FILES = 'test/world/media/files';

export interface MediaPartner {
  readonly server: StandInServer;
  readonly playlistUrl: string;
  /** 20 s with sound and subtitles in French and English. */
  readonly filmUrl: string;
  readonly liveUrl: string;
  readonly hlsUrl: string;
  /** Six minutes, like all other films and episodes. */
  readonly longFilmUrl: string;
  /** A channel that ends in good order after some seconds, each time. */
  readonly endingUrl: string;
}

/** A server with a playlist and all that it names. */
export async function startMedia(server: StandInServer): Promise<MediaPartner> {
  const film = await readFile(join(FILES, 'film.mkv'));
  const longFilm = await readFile(join(FILES, 'six_minutes.mkv'));
  server
    .serve('/playlist.m3u', () => ({
      headers: { 'content-type': 'audio/x-mpegurl' },
      body: playlistText(server.origin),
    }))
    .serve('/movie/film.mkv', (request) => fileAnswer(request, film, 'video/x-matroska'))
    .serve(/^\/(movie|series)\/\w+\.mkv$/, (request) =>
      fileAnswer(request, longFilm, 'video/x-matroska'),
    )
    .serve('/live/ending.ts', async () => ({
      headers: { 'content-type': 'video/mp2t' },
      body: firstSeconds(await servedFile('/live/evening.ts'), ENDING_SECONDS),
    }))
    .serve(/^\/live\/(harbour|meadow|evening)\.ts$/, liveAnswer)
    .serve(/^\/hls\/hls(_\d)?\.(ts|m3u8)$/, hlsAnswer)
    .serve(/^\/logo\/.+\.svg$/, logoAnswer);
  return {
    server,
    playlistUrl: `${server.origin}/playlist.m3u`,
    filmUrl: `${server.origin}/movie/film.mkv`,
    liveUrl: `${server.origin}/live/harbour.ts`,
    hlsUrl: `${server.origin}/hls/hls.m3u8`,
    longFilmUrl: `${server.origin}/movie/long_harbour.mkv`,
    endingUrl: `${server.origin}/live/ending.ts`,
  };
}

async function liveAnswer({ path }: ReceivedRequest): Promise<Answer> {
  const body = endlessStream(await servedFile(path), LOOP_SECONDS);
  return { headers: { 'content-type': 'video/mp2t' }, body };
}

async function* firstSeconds(file: Buffer, seconds: number): AsyncGenerator<Uint8Array> {
  let left = (file.length * seconds) / LOOP_SECONDS;
  for await (const part of endlessStream(file, LOOP_SECONDS)) {
    yield part;
    left -= part.length;
    if (left <= 0) return;
  }
}

async function hlsAnswer(request: ReceivedRequest): Promise<Answer> {
  const isPart = request.path.endsWith('.ts');
  const type = isPart ? 'video/mp2t' : 'application/vnd.apple.mpegurl';
  return fileAnswer(request, await servedFile(request.path), type);
}

async function servedFile(path: string): Promise<Buffer> {
  return await readFile(join(FILES, basename(path).replace(/\.ts$/, '.mpegts')));
}

function logoAnswer({ path }: ReceivedRequest): Answer {
  const name = decodeURIComponent(path.slice('/logo/'.length, -'.svg'.length));
  return { headers: { 'content-type': 'image/svg+xml' }, body: picture(name, 240, 240) };
}
