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
  const offered = { sourceId: addon.id, type, titleId, at: now().getTime() };
  const candidates = candidatesFromAddon(addon, streams, wanted);
  const files = candidates.map(({ offer }) => offer?.file);
  const names = candidates.map((candidate) => {
    const { label, qualityLabel, sizeBytes, offer: { file = label } = {} } = candidate;
    // Some addons call all files "index.m3u8".
    const isShared = files.indexOf(file) !== files.lastIndexOf(file);
    const name = withoutSharers(isShared ? label : file);
    return [name, speechOf(candidate), qualityLabel, sizeBytes].join('|');
  });
  return candidates.map((candidate, place) => {
    // Others write the same of several streams.
    const before = names.slice(0, place).filter((name) => name === names[place]);
    return { ...candidate, origin: { ...offered, name: `${names[place]}|${before.length}` } };
  });
}
