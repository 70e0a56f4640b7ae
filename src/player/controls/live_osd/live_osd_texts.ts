/*
 * Turns a channel's number and a programme's times into short labels, which are empty where there
 * is nothing to show.
 */
import type { LiveChannelOsdInfo } from '../../scaffold/live/live_channel_osd_info.ts';

const HIGHEST_NUMBER = 9999;

/**
 * A missing number counts as 0 and so falls below the range.
 */
export function numberLabel({ channelNumber = 0 }: LiveChannelOsdInfo): string {
  return channelNumber >= 1 && channelNumber <= HIGHEST_NUMBER ? `CH ${channelNumber}` : '';
}

/** What stands before a programme: "20:15 – 21:00 · ". */
export function timeLabel({ nowStart, nowEnd }: LiveChannelOsdInfo): string {
  // One time alone isn't shown; both have to be known.
  return nowStart && nowEnd ? `${clockText(nowStart)} – ${clockText(nowEnd)} · ` : '';
}

/**
 * Local time in 24 hours with both parts padded, so five past nine reads 09:05.
 */
function clockText(time: Date): string {
  return [time.getHours(), time.getMinutes()].map((part) => `${part}`.padStart(2, '0')).join(':');
}
