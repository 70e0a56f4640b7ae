import { isJsonObject } from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import type { StoredChannel } from '../catalog/find_moved_channels.ts';

/** A live channel that was watched, with enough to name it while the catalogue doesn't know it. */
export interface LastChannelRecord {
  readonly channelId: string;
  readonly channelName: string;
  readonly groupKey?: string;
  readonly sourceId?: string;
  readonly sourceName?: string;
  readonly logoUrl?: string;
  readonly channelNumber?: number;
}

/** To be found in the catalogue. */
export function storedChannelOf({ channelId, channelName }: LastChannelRecord): StoredChannel {
  return { id: channelId, name: channelName || undefined };
}

export interface ZapHistoryEntry extends LastChannelRecord {
  readonly watchedAt?: Date;
}

/** None without an id and a name; anything else that can't be read is left out. */
export function readLastChannel(json: unknown): LastChannelRecord | undefined {
  if (!isJsonObject(json)) return undefined;
  const { channelId, channelName, channelNumber } = json;
  if (typeof channelId !== 'string' || typeof channelName !== 'string') return undefined;
  if (channelId === '') return undefined;
  return {
    channelId,
    channelName,
    groupKey: textOf(json.groupKey),
    sourceId: textOf(json.sourceId),
    sourceName: textOf(json.sourceName),
    logoUrl: textOf(json.logoUrl),
    channelNumber: typeof channelNumber === 'number' ? Math.trunc(channelNumber) : undefined,
  };
}

export function readZapHistoryEntry(json: unknown): ZapHistoryEntry | undefined {
  const channel = readLastChannel(json);
  const watchedAt = isJsonObject(json) ? parseIsoTime(textOf(json.watchedAt) ?? '') : undefined;
  return channel && { ...channel, watchedAt };
}

function textOf(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}
