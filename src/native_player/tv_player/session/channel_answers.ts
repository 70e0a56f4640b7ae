/*
 * Turns the app's untyped answers about channels, groups, programmes and the channel banner into
 * the shapes that the player's live pages use. The readers take unknown because a session that is
 * over yields null instead of an answer. Display texts and counts fall back to defaults, while ids
 * are required, since later questions to the app are asked with them.
 */
import {
  flagMember,
  isJsonObject,
  objectsMember,
  optionalNumber,
  optionalText,
  requiredText,
  textMember,
} from '../../../platform/json/json_object.ts';
import type { LiveChannelOsdInfo } from '../../../player/scaffold/live/live_channel_osd_info.ts';
import { momentIn } from '../../protocol/live_calls.ts';

export interface ChannelGroup {
  readonly id: string;
  readonly title: string;
  readonly channelCount: number;
  readonly countLabel: string;
  readonly isFavorites: boolean;
}

export interface ChannelGroups {
  readonly groups: readonly ChannelGroup[];
  /**
   * Undefined when the app names none, and also when there was no answer.
   */
  readonly activeGroupId?: string;
}

export interface ListedChannel {
  readonly id: string;
  readonly name: string;
  readonly number?: number;
  readonly logoUrl?: string;
  readonly nowTitle?: string;
  readonly nextTitle?: string;
  /**
   * A fraction of the running programme, not a percentage: 0.25 stands for a quarter.
   */
  readonly nowProgress?: number;
  readonly isCurrent: boolean;
  readonly isFavorite: boolean;
}

export interface GuideProgramme {
  readonly title: string;
  readonly start: Date;
  readonly end: Date;
  readonly description?: string;
}

export interface ChannelGuide {
  /**
   * 0 when the app gives no number or doesn't know the channel.
   */
  readonly catchupDays: number;
  readonly programmes: readonly GuideProgramme[];
}

export function readGroups(answer: unknown): ChannelGroups {
  // Null from an ended session lands here and reads as no groups.
  if (!isJsonObject(answer)) return { groups: [] };
  return {
    groups: objectsMember(answer, 'groups').map((group) => ({
      id: requiredText(group, 'id'),
      title: textMember(group, 'title', ''),
      channelCount: optionalNumber(group, 'channelCount') ?? 0,
      countLabel: textMember(group, 'channelCountLabel', ''),
      isFavorites: flagMember(group, 'isFavorites', false),
    })),
    activeGroupId: optionalText(answer, 'activeGroupId'),
  };
}

export function readChannels(answer: unknown): readonly ListedChannel[] {
  // This answer is a bare list, whereas objectsMember looks for a list under a name; the wrapper
  // gives it one.
  return objectsMember({ channels: answer }, 'channels').map((channel) => ({
    id: requiredText(channel, 'id'),
    name: textMember(channel, 'name', ''),
    number: optionalNumber(channel, 'number'),
    logoUrl: optionalText(channel, 'logoUrl'),
    nowTitle: optionalText(channel, 'nowTitle'),
    nextTitle: optionalText(channel, 'nextTitle'),
    nowProgress: optionalNumber(channel, 'nowProgress0to1'),
    isCurrent: flagMember(channel, 'isCurrent', false),
    isFavorite: flagMember(channel, 'isFavorite', false),
  }));
}

export function readGuide(answer: unknown): ChannelGuide {
  // The question names a single channel, so only the first entry counts. An empty list leaves
  // channel undefined, just as an answer that is no object does.
  const [channel] = isJsonObject(answer) ? objectsMember(answer, 'channels') : [];
  if (!channel) return { catchupDays: 0, programmes: [] };
  // A programme without a start or end gets the first moment of 1970, which keeps both fields real
  // dates. If both are missing, it has no length and lies before any present window.
  return {
    catchupDays: optionalNumber(channel, 'catchupDays') ?? 0,
    programmes: objectsMember(channel, 'programs').map((programme) => ({
      title: textMember(programme, 'title', ''),
      start: momentIn(programme, 'startUtcMs') ?? new Date(0),
      end: momentIn(programme, 'endUtcMs') ?? new Date(0),
      description: optionalText(programme, 'description'),
    })),
  };
}

export function readOsdInfo(answer: unknown): LiveChannelOsdInfo | undefined {
  if (!isJsonObject(answer)) return undefined;
  // The channelId is required although the banner is mostly optional: the session looks the
  // watched channel up again by it.
  return {
    channelName: textMember(answer, 'channelName', ''),
    logoUrl: optionalText(answer, 'logoUrl'),
    channelNumber: optionalNumber(answer, 'channelNumber'),
    groupTitle: textMember(answer, 'groupTitle', ''),
    nowTitle: optionalText(answer, 'nowTitle'),
    nowStart: momentIn(answer, 'nowStartUtcMs'),
    nowEnd: momentIn(answer, 'nowEndUtcMs'),
    nextTitle: optionalText(answer, 'nextTitle'),
    channelId: requiredText(answer, 'channelId'),
    isFavorite: flagMember(answer, 'isFavorite', false),
  };
}
