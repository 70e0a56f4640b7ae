/*
 * Asks one addon for the streams of a title and gives each candidate an origin by which it can be
 * told from its siblings later. The answer goes through candidatesFromAddon; then label, file,
 * speech, quality and size are joined into a name. Numbers of sharers are taken out first, since
 * they would make the same stream look like another one at the next request.
 */
import type { Clock } from '../../core/environment/clock.ts';
import type { AdapterHost } from '../../sources/adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../../sources/adapters/source_request_options.ts';
import type { ReachableSource } from '../../sources/store/active_sources.ts';
import {
  StremioAddonClient,
  type StremioType,
} from '../../sources/stremio/client/stremio_addon_client.ts';
import { candidatesFromAddon, type WantedStreams } from '../candidates/addon_candidates.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { withoutSharers } from '../candidates/without_sharers.ts';
import { speechOf } from '../ranking/speech_of.ts';

const TIMEOUT_MS = 8_000;

interface AddonQuestion extends WantedStreams {
  readonly addon: ReachableSource;
  readonly type: StremioType;
  /** The IMDb id, and the numbers of an episode behind it. */
  readonly titleId: string;
}

interface Surroundings {
  readonly host: AdapterHost;
  readonly options: SourceRequestOptions;
  readonly now: Clock;
}

/** What an addon offers of a title just now. */
export async function askAddonForStreams(
  { host, options, now }: Surroundings,
  { addon, type, titleId, ...wanted }: AddonQuestion,
): Promise<StreamCandidate[]> {
  const patience = { ...options, timeoutMs: TIMEOUT_MS };
  const client = StremioAddonClient.fromConfig(addon.configValues, patience, host);
  const streams = await client.streams(titleId, type);
  const { title } = wanted;
  // Read once, after the answer has come, so that its candidates share one time.
  const offered = { sourceId: addon.id, type, titleId, title, at: now().getTime() };
  const candidates = candidatesFromAddon(addon, streams, wanted);
  const files = candidates.map(({ offer }) => withoutSharers(offer?.file ?? ''));
  const names: string[] = [];
  return candidates.map((candidate, place) => {
    const { label, qualityLabel, sizeBytes } = candidate;
    const called = files[place]!;
    const file = [called, speechOf(candidate), qualityLabel, sizeBytes].join('|');
    const name = `${withoutSharers(label)}|${file}`;
    // Some addons write the same of several streams, or call all files "index.m3u8".
    const before = names.filter((other) => other === name).length;
    // A file name that occurs twice in the answer tells nothing apart, so file stays undefined for
    // it, as for an empty one. Equal names get a count instead: two of them end in |0 and |1.
    const isShared = files.indexOf(called) !== files.lastIndexOf(called);
    names.push(name);
    const known = { name: `${name}|${before}`, file: called && !isShared ? file : undefined };
    return { ...candidate, origin: { ...offered, ...known } };
  });
}
