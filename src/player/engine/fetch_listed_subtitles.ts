import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { Address } from '../../platform/address/address.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { readText } from '../../platform/http/read_body.ts';
import type { ListedSubtitles } from '../../platform/media/listed_subtitles.ts';
import { isPlayableAddress } from './is_playable_address.ts';

const STEP_MS = 10_000;
const LIMITS = { connectMs: STEP_MS, headMs: STEP_MS, chunkMs: STEP_MS, totalMs: 2 * STEP_MS };
const MAX_BYTES = 4 * 1024 * 1024;
/** As the engine calls itself: some servers refuse whoever has no name, or take another one for a second viewer. */
const ENGINE_NAME = { 'User-Agent': 'libmpv' };
/** Long films have a thousand parts. */
const PARTS_AT_ONCE = 6;

const ENTRY = /^#EXT-X-MEDIA:(.*)$/gm;
const ATTRIBUTE = /([A-Z\d-]+)=(?:"([^"]*)"|([^",]*))/g;
/** Up to its first empty line. */
const FILE_HEAD = /^\uFEFF?WEBVTT[^]*?(?:\r?\n){2}/;

interface Text {
  readonly text: string;
  /** After redirects. */
  readonly url: string;
}
type FetchText = (url: string) => Promise<Text>;

/** The subtitles that the list of a film names. Without an answer it plays without them. */
export async function fetchListedSubtitles(
  http: HostHttp,
  { url: filmUrl, headers }: Pick<PlaybackRequest, 'url' | 'headers'>,
  /** Nothing more is asked for a film that was left. */
  isPlaying: () => boolean,
): Promise<readonly ListedSubtitles[]> {
  const fetchText: FetchText = async (address) => {
    if (!isPlaying()) throw new DOMException('The film was left', 'AbortError');
    const response = await http.send({
      url: address,
      headers: { ...ENGINE_NAME, ...headers },
      limits: LIMITS,
      gzip: true,
    });
    const text = await readText(response, { maxBytes: MAX_BYTES, lenient: true });
    return { text, url: response.url };
  };
  try {
    const list = await fetchText(filmUrl.toString());
    return readEntries(list.text).flatMap(({ URI = '', NAME, LANGUAGE, DEFAULT, FORCED }) => {
      const url = resolve(URI, list.url);
      if (url === undefined) return [];
      let file: Promise<string | undefined> | undefined;
      return {
        title: NAME,
        language: LANGUAGE,
        isDefault: DEFAULT === 'YES',
        isForced: FORCED === 'YES',
        read: async () => {
          file ??= fetchFile(fetchText, url).catch(() => undefined);
          const text = await file;
          // Whoever chooses them again may have more luck.
          if (text === undefined) file = undefined;
          return text;
        },
      };
    });
  } catch {
    return [];
  }
}

function readEntries(list: string): readonly Readonly<Record<string, string | undefined>>[] {
  const entries = [...list.matchAll(ENTRY)]
    .map(([, line = '']) => [...line.matchAll(ATTRIBUTE)])
    .map((pairs) =>
      Object.fromEntries(pairs.map(([, name = '', quoted, plain]) => [name, quoted ?? plain])),
    )
    .filter(({ TYPE, URI }) => TYPE === 'SUBTITLES' && URI);
  // Each quality of the picture may have a group of its own, with the same subtitles in it.
  return entries.filter((entry) => entry['GROUP-ID'] === entries[0]?.['GROUP-ID']);
}

/** Made of the parts that a list names; one that is missing costs only its own lines. */
async function fetchFile(fetchText: FetchText, url: string): Promise<string | undefined> {
  const list = await fetchText(url);
  const parts = list.text.startsWith('#EXTM3U')
    ? await fetchParts(fetchText, list)
    : [linesOf(list.text)];
  const lines = parts.filter((part) => part !== '');
  // Where more than one line is empty the engine may stop reading.
  return lines.length > 0 ? ['WEBVTT', ...lines].join('\n\n') : undefined;
}

async function fetchParts(fetchText: FetchText, list: Text): Promise<readonly string[]> {
  const addresses = list.text.split(/\r?\n/).filter((line) => line !== '' && !line.startsWith('#'));
  const parts: string[] = [];
  const left = addresses.entries();
  const fetchNext = async (): Promise<void> => {
    for (const [index, address] of left) {
      const url = resolve(address, list.url);
      const part = url === undefined ? undefined : await fetchText(url).catch(() => undefined);
      parts[index] = linesOf(part?.text ?? '');
    }
  };
  await Promise.all(Array.from({ length: PARTS_AT_ONCE }, fetchNext));
  return parts;
}

/** None of what is no subtitles, like the notice of a server. */
function linesOf(part: string): string {
  return FILE_HEAD.test(part) ? part.replace(FILE_HEAD, '').trim() : '';
}

/** A list from the net could name files of this device. */
function resolve(uri: string, listUrl: string): string | undefined {
  if (!URL.canParse(uri, listUrl)) return undefined;
  const url = new URL(uri, listUrl).toString();
  const address = Address.parse(url);
  return address && isPlayableAddress(address) ? url : undefined;
}
