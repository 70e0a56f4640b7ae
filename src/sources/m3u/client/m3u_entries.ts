import { XtreamResponseError } from '../../../core/errors/source_exception.ts';
import type { Address } from '../../../platform/address/address.ts';
import type { HostHttp } from '../../../platform/host/http.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import type { SourceConfig } from '../../records/source_config.ts';
import type { M3uEntry } from './m3u_entry.ts';
import { m3uLines } from './m3u_lines.ts';
import { m3uPlaylistUri } from './m3u_playlist_uri.ts';
import { endM3uEntry, M3uParseState, parseM3uLine, readBareAddress } from './parse_m3u_line.ts';

const NO_PLAYLIST =
  'Response is not an M3U playlist (no #EXTM3U/#EXTINF marker) — likely a login/error page served with HTTP 200.';
/** A day of a channel has fewer; whatever lists more would fill the memory. */
const MOST_PARTS = 100_000;

/**
 * The entries of a source's playlist, in its order; they come in lists, as many as just arrived. What lists only
 * the parts or qualities of a stream is one channel.
 */
export async function* m3uEntries(
  http: HostHttp,
  config: SourceConfig,
  options: SourceRequestOptions,
  state?: M3uParseState,
): AsyncGenerator<readonly M3uEntry[]> {
  yield* m3uEntryStream(http, m3uPlaylistUri(config), options, state);
}

/** Of a text only the end tells that it was no playlist. */
export async function* m3uEntryStream(
  http: HostHttp,
  address: Address,
  options: SourceRequestOptions,
  state = new M3uParseState(),
): AsyncGenerator<readonly M3uEntry[]> {
  let entries: M3uEntry[] = [];
  const emit = (entry: M3uEntry): void => void entries.push(entry);
  for await (const { base, lines, asUtf8 } of m3uLines(http, address, options)) {
    state.base = base;
    lines.forEach((line, index) => parseM3uLine(line, state, emit, asUtf8[index]));
    if (state.content === 'stream') {
      // A later line may still tell that they are channels.
      if (entries.length > MOST_PARTS) break;
      yield [];
      continue;
    }
    // A film takes hours, and the stream of a channel never ends.
    if (!state.markerSeen && lines.some(isBinary)) break;
    yield entries;
    entries = [];
  }
  if (state.content === 'stream') {
    const channel = readBareAddress(address);
    channel.title = options.sourceName || channel.title;
    yield [channel];
    return;
  }
  if (!state.markerSeen) throw new XtreamResponseError(NO_PLAYLIST);
  endM3uEntry(state, emit);
  yield entries;
}

function isBinary(line: string): boolean {
  return line.includes('\0');
}
