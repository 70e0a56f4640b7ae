/*
 * Writes the app's own objects as plain data for a native player. Each function takes one kind of
 * answer, copies its members by name, writes addresses as text and moments as UTC milliseconds,
 * and puts null where an optional member is undefined. The functions hold no state and call
 * nothing back; episodeTarget alone also draws on the payload writers for alternates and recovery
 * data.
 */
import { StreamOrigin } from '../../catalog/candidates/stream_origin.ts';
import type { RenewableStream } from '../../catalog/discovery/renew_stream.ts';
import { isEpisodePlayback } from '../../catalog/episodes/listed_episode.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import type { LiveChannelOsdInfo } from '../../player/scaffold/live/live_channel_osd_info.ts';
import { alternateJson } from '../payload/alternate_json.ts';
import { wholeMilliseconds } from '../payload/launch_payload.ts';
import { recoveryJson } from '../payload/recovery_json.ts';
import { StreamProtocolTexts } from '../payload/stream_protocol_texts.ts';
import type {
  NativeChannelEntry,
  NativeChannelGroups,
  NativeEpgChannel,
  NativeEpisodeTarget,
} from './native_player_callbacks.ts';

/**
 * The epoch travels with the episode, so that what the native player later tells can be matched to
 * it. Recovery data is made anew from this request, because what was kept for the episode before
 * would name the wrong content.
 */
export function episodeTarget({ request, epoch, subtitle, alternates }: NativeEpisodeTarget) {
  return {
    epoch,
    url: request.url.toString(),
    origin: StreamOrigin.toJson(request.origin),
    headers: request.headers,
    protocol: StreamProtocolTexts.textOf(request.protocol),
    candidateId: request.candidateId ?? null,
    sourceId: request.sourceId ?? null,
    title: request.title,
    subtitle: subtitle ?? null,
    resumeMs: wholeMilliseconds(request.resumePosition),
    runningTimeMs: wholeMilliseconds(request.runningTime),
    isEpisode: isEpisodePlayback(request),
    alternates: alternates.map(alternateJson),
    recovery: recoveryJson(request),
  } satisfies PlainData;
}

/**
 * A smaller answer than that for an episode: it has no resume position, no alternates and no
 * recovery data. The request's title goes out twice, as title and as channelName.
 */
export function streamTarget(request: PlaybackRequest) {
  const { url, headers, title, candidateId, sourceId, protocol } = request;
  return {
    url: url.toString(),
    headers,
    title,
    channelName: title,
    candidateId: candidateId ?? null,
    sourceId: sourceId ?? null,
    protocol: StreamProtocolTexts.textOf(protocol),
  } satisfies PlainData;
}

export function renewedObject({ url, origin }: RenewableStream) {
  return { url: url.toString(), origin: StreamOrigin.toJson(origin) } satisfies PlainData;
}

/**
 * A moment that is missing becomes null, while one at the very start of the epoch stays 0, since
 * ?? passes over null and undefined only.
 */
export function osdObject(info: LiveChannelOsdInfo) {
  return {
    channelName: info.channelName,
    logoUrl: info.logoUrl ?? null,
    channelNumber: info.channelNumber ?? null,
    groupTitle: info.groupTitle,
    nowTitle: info.nowTitle ?? null,
    nowStartUtcMs: info.nowStart?.getTime() ?? null,
    nowEndUtcMs: info.nowEnd?.getTime() ?? null,
    nextTitle: info.nextTitle ?? null,
    channelId: info.channelId,
    isFavorite: info.isFavorite,
  } satisfies PlainData;
}

/**
 * The two flags are gathered in the rest object and then picked out by name, so a further member
 * of a group isn't sent along by accident. The order of the groups is kept.
 */
export function groupsObject({ groups, activeGroupId }: NativeChannelGroups) {
  return {
    groups: groups.map(({ id, title, channelCount, channelCountLabel, ...kind }) => ({
      id,
      title,
      channelCount,
      channelCountLabel,
      isFavorites: kind.isFavorites,
      isRecents: kind.isRecents,
    })),
    activeGroupId: activeGroupId ?? null,
  } satisfies PlainData;
}

/**
 * A channel number of 0 and a progress of 0 are real values and go out unchanged; only a missing
 * one becomes null.
 */
export function channelObject(entry: NativeChannelEntry) {
  return {
    id: entry.id,
    name: entry.name,
    number: entry.number ?? null,
    logoUrl: entry.logoUrl ?? null,
    groupTitle: entry.groupTitle,
    nowTitle: entry.nowTitle ?? null,
    nextTitle: entry.nextTitle ?? null,
    nowProgress0to1: entry.nowProgress0to1 ?? null,
    isCurrent: entry.isCurrent,
    isFavorite: entry.isFavorite,
  } satisfies PlainData;
}

/**
 * Programmes keep the order in which the app gives them; nothing here sorts them or cuts them to
 * the range that was asked for.
 */
export function guideChannelObject({ id, catchupDays, programs }: NativeEpgChannel) {
  return {
    id,
    catchupDays,
    programs: programs.map(({ title, start, end, description }) => ({
      title,
      startUtcMs: start.getTime(),
      endUtcMs: end.getTime(),
      description: description ?? null,
    })),
  } satisfies PlainData;
}
