import { editionOf } from '../../catalog/candidates/edition_of.ts';
import { isSure, mayBeNotice } from '../../catalog/candidates/match_rank.ts';
import type { PlaybackEpisodeEntry } from '../../catalog/candidates/playback_episode_entry.ts';
import { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { StreamOrigin } from '../../catalog/candidates/stream_origin.ts';
import type { Address } from '../../platform/address/address.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import type { StreamProtocol } from '../../sources/offer/stream_protocol.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { StreamProtocolTexts } from './stream_protocol_texts.ts';

/** One of the streams that a native player may change to by itself. */
export interface NativeAlternate {
  readonly candidateId: string;
  readonly label: string;
  readonly streamUrl: Address;
  readonly origin?: StreamOrigin;
  /** For the app alone: whose leave to play is asked for. */
  readonly sourceId: string;
  readonly sourceName: string;
  /** For the app alone, too: what the next time goes on with. */
  readonly version?: PlayedVersion;
  readonly edition?: string;
  /** And those that follow in the same version. */
  readonly episodes: readonly PlaybackEpisodeEntry[];
  /** "fr", "en,fr" or "multi"; empty when none is told. */
  readonly language: string;
  /** And what it is likely heard in, where nothing tells it. */
  readonly likelyLanguage?: string;
  /** By an addon's service, before it plays; or it may be a notice. */
  readonly mustBeFetched: boolean;
  readonly quality?: string;
  readonly sizeBytes?: number;
  readonly confidence?: number;
  /** It may play unasked. */
  readonly isSure: boolean;
  readonly protocol: StreamProtocol;
  readonly headers: Readonly<Record<string, string>>;
}

export const NativeAlternate = {
  fromCandidate: (candidate: StreamCandidate): NativeAlternate => {
    const { id, label, url, origin, sourceId, sourceName, qualityLabel } = candidate;
    const { sizeBytes, confidence, protocol, headers, episodes, languageSignal } = candidate;
    const version = StreamCandidate.version(candidate);
    return {
      candidateId: id,
      label,
      streamUrl: url,
      origin,
      sourceId,
      sourceName,
      version,
      edition: editionOf(candidate),
      episodes,
      language: languageSignal === 'explicit' ? version.language : '',
      likelyLanguage: candidate.likelyLanguage,
      mustBeFetched: candidate.offer?.mustBeFetched === true || mayBeNotice(candidate),
      quality: qualityLabel,
      sizeBytes,
      confidence,
      isSure: isSure(candidate),
      protocol,
      headers,
    };
  },

  toJson: (alternate: NativeAlternate) =>
    ({
      candidateId: alternate.candidateId,
      label: alternate.label,
      streamUrl: alternate.streamUrl.toString(),
      origin: StreamOrigin.toJson(alternate.origin),
      sourceName: alternate.sourceName,
      language: alternate.language,
      likelyLanguage: alternate.likelyLanguage ?? null,
      isSubtitled: alternate.version?.isSubtitled ?? false,
      mustBeFetched: alternate.mustBeFetched,
      quality: alternate.quality ?? null,
      sizeBytes: alternate.sizeBytes ?? null,
      confidence: alternate.confidence ?? null,
      isSure: alternate.isSure,
      protocol: StreamProtocolTexts.textOf(alternate.protocol),
      headers: alternate.headers,
    }) satisfies PlainData,
};
