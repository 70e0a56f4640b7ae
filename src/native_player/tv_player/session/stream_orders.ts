/*
 * Reads playable streams out of the app's JSON: the request itself, its alternates, and the
 * answers that lead to another channel or episode. One private reader handles address, origin,
 * headers and protocol for both requests and alternates, so these are understood alike everywhere.
 * A launch and an episode answer share the same request shape; a channel answer differs only in
 * being forced live. Answers that are no object become undefined, which callers take as "there is
 * none".
 */
import type { PlaybackEpisodeEntry } from '../../../catalog/candidates/playback_episode_entry.ts';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { StreamOrigin } from '../../../catalog/candidates/stream_origin.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { Address } from '../../../platform/address/address.ts';
import {
  flagMember,
  isJsonObject,
  type JsonObject,
  objectsMember,
  optionalNumber,
  optionalObject,
  optionalText,
  requiredText,
  textMember,
} from '../../../platform/json/json_object.ts';
import { contentIdentityFromJson } from '../../../watch_state/content_identity.ts';
import { contentSnapshotFromJson } from '../../../watch_state/content_snapshot.ts';
import { StreamProtocolTexts } from '../../payload/stream_protocol_texts.ts';

/** The app keeps the list of those that follow, and gives out one after the other. */
const EPISODE_OF_APP: PlaybackEpisodeEntry = {
  id: '',
  title: '',
  mediaKind: 'episode',
  sourceId: '',
  sourceName: '',
  headers: {},
  protocol: 'unknown',
};

/**
 * readStream itself leaves candidateId and sourceId out. A request adds both from its own JSON,
 * and an alternate puts its candidateId into id.
 */
type Stream = Pick<
  PlaybackRequest,
  'url' | 'origin' | 'headers' | 'protocol' | 'candidateId' | 'sourceId'
>;

/** The episode that the app has found to follow. */
export interface EpisodeOrder {
  /**
   * The session recognises a found episode by comparing this very object with the request that
   * starts to play. A copy made on the way would keep the old item and its epoch.
   */
  readonly request: PlaybackRequest;
  /**
   * Goes back to the app with each reported place, so that it can be matched to this episode. The
   * launched item has 0.
   */
  readonly epoch: number;
  readonly alternates: readonly StreamCandidate[];
  readonly recovery: JsonObject | undefined;
}

/** The other streams of a title, as lists show them. */
export function readAlternates(
  json: JsonObject,
  { title, isLive, episodes }: Pick<PlaybackRequest, 'title' | 'isLive' | 'episodes'>,
): readonly StreamCandidate[] {
  // An alternate names its address streamUrl while readStream looks for url, hence the renamed
  // copy. Title and episodes are the same for each alternate, as they come from the request. An
  // alternate counts as an exact match unless isSure says otherwise, and the offer member is there
  // only if the stream must first be fetched.
  return objectsMember(json, 'alternates').map((alternate) => ({
    ...readStream({ ...alternate, url: alternate['streamUrl'] }),
    id: requiredText(alternate, 'candidateId'),
    sourceId: '',
    sourceName: textMember(alternate, 'sourceName', ''),
    label: textMember(alternate, 'label', ''),
    title,
    mediaKind: isLive ? 'live' : 'movie',
    qualityLabel: optionalText(alternate, 'quality'),
    sizeBytes: optionalNumber(alternate, 'sizeBytes'),
    confidence: optionalNumber(alternate, 'confidence'),
    ...readLanguage(textMember(alternate, 'language', '')),
    likelyLanguage: optionalText(alternate, 'likelyLanguage'),
    isSubtitled: flagMember(alternate, 'isSubtitled', false),
    ...(flagMember(alternate, 'mustBeFetched', false) && {
      offer: { place: 0, mustBeFetched: true },
    }),
    matchKind: flagMember(alternate, 'isSure', true) ? 'tmdbExact' : 'titleFallback',
    episodes,
  }));
}

function readLanguage(
  language: string,
): Pick<StreamCandidate, 'languages' | 'multiLanguage' | 'languageSignal'> {
  // "multi" stands for the whole text, not for one entry of a list. It gives no single languages,
  // but the signal is still explicit.
  const multiLanguage = language === 'multi';
  // "de,en" gives two languages and an explicit signal; an empty text gives none and a neutral
  // one. The filter drops empty parts, so "de,,en" also gives two.
  return {
    languages: new Set(multiLanguage ? [] : language.split(',').filter(Boolean)),
    multiLanguage,
    languageSignal: language === '' ? 'neutral' : 'explicit',
  };
}

/** What can be played of a launch, or of an answer that leads to something else. */
export function readRequest(json: JsonObject): PlaybackRequest {
  // Only the identity and the snapshot are read from it here; the launch and episode readers hand
  // on the whole object themselves.
  const recovery = optionalObject(json, 'recovery');
  // An episode is marked by a list with one placeholder entry, a film by an empty list. The
  // episode title drops just the first part of the subtitle: "S2 E5 · Day · Night" keeps "Day ·
  // Night", and a subtitle without the separator leaves an empty title.
  return {
    ...readStream(json),
    candidateId: optionalText(json, 'candidateId'),
    sourceId: optionalText(json, 'sourceId'),
    title: textMember(json, 'title', ''),
    isLive: flagMember(json, 'isLive', false),
    resumePosition: optionalNumber(json, 'resumeMs'),
    runningTime: optionalNumber(json, 'runningTimeMs'),
    episodes: flagMember(json, 'isEpisode', false) ? [EPISODE_OF_APP] : [],
    identity: contentIdentityFromJson(recovery['identity']),
    mediaInfo: contentSnapshotFromJson(recovery['snapshot']),
    // "S2 E5 · The Lamp": the player names season and episode itself.
    episodeTitle: optionalText(json, 'subtitle')?.split(' · ').slice(1).join(' · '),
    startHeld: flagMember(json, 'startHeld', false),
  };
}

export function readChannelRequest(answer: unknown): PlaybackRequest | undefined {
  // isLive stands after the spread, so it wins over whatever the answer says.
  return isJsonObject(answer) ? { ...readRequest(answer), isLive: true } : undefined;
}

export function readEpisodeOrder(answer: unknown): EpisodeOrder | undefined {
  if (!isJsonObject(answer)) return undefined;
  const { recovery } = answer;
  // Read once and used twice, so the alternates describe the same title as the request.
  const request = readRequest(answer);
  // Without an epoch the episode gets 0, the same as the launched item.
  return {
    request,
    epoch: optionalNumber(answer, 'epoch') ?? 0,
    alternates: readAlternates(answer, request),
    recovery: isJsonObject(recovery) ? recovery : undefined,
  };
}

function readStream(json: JsonObject): Stream {
  const headers = optionalObject(json, 'headers');
  // An address that can't be parsed becomes the empty one, so the reader still returns a stream
  // and the trouble shows only when it is opened. An unknown protocol text becomes 'unknown'.
  return {
    url: Address.parse(requiredText(json, 'url')) ?? Address.empty,
    origin: StreamOrigin.fromJson(json['origin']),
    headers: Object.fromEntries(
      Object.keys(headers).map((name) => [name, textMember(headers, name, '')]),
    ),
    protocol: StreamProtocolTexts.fromText(json['protocol'], 'unknown'),
  };
}
