import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { timeAgo } from '../../core/texts/time_ago.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import type { ContinueWatchingEntry } from './data/home_lists.ts';
import type { OtherDeviceResumeHint } from './data/other_device_hint.ts';

const MINUTE_MS = 60_000;
const SEPARATOR = ' · ';

/** "S01E05"; empty for a film. */
export function episodeCode({ identity }: PlaybackProgressRecord): string {
  const { seasonNumber, episodeNumber } = identity;
  if (seasonNumber === undefined || episodeNumber === undefined) return '';
  const digits = (number: number) => String(number).padStart(2, '0');
  return `S${digits(seasonNumber)}E${digits(episodeNumber)}`;
}

/** Which episode it is, and how much of it is left; may be empty. */
export function continueCardSubtitle(
  { home }: OrvyL10n,
  { progress }: ContinueWatchingEntry,
): string {
  const { durationMs = 0, positionMs } = progress;
  const minutes = Math.trunc((durationMs - positionMs) / MINUTE_MS);
  const left = minutes > 0 ? home.minutesLeft(minutes) : '';
  return [episodeCode(progress), left].filter(Boolean).join(SEPARATOR);
}

/** From 0 to 1; none while the length isn't known. */
export function continueProgressFraction({ progress }: ContinueWatchingEntry): number | undefined {
  const { durationMs, positionMs } = progress;
  if (!durationMs || durationMs < 1) return undefined;
  return Math.min(Math.max(positionMs / durationMs, 0), 1);
}

/** Where and when it was played, if that was on another device; the hint may be about another title. */
export function continueEntrySubtitle(
  texts: OrvyL10n,
  hint: OtherDeviceResumeHint | undefined,
  { contentId }: ContinueWatchingEntry,
): string | undefined {
  if (hint?.entry.contentId !== contentId) return undefined;
  const { home } = texts;
  const device = hint.deviceName ?? home.anotherDevice;
  const { updatedAt } = hint.entry.progress;
  const isJustNow = hint.now.getTime() - updatedAt.getTime() < MINUTE_MS;
  return home.onDevice(device, isJustNow ? home.justNow : timeAgo(updatedAt, hint.now, texts));
}

/** The line below the title of a continue card. */
export function continueMetaLine(
  texts: OrvyL10n,
  hint: OtherDeviceResumeHint | undefined,
  entry: ContinueWatchingEntry,
): string {
  const { titles } = texts;
  const { mediaType, year } = entry.shown;
  const kind = mediaType === 'tv' ? titles.series : titles.movie;
  return continueEntrySubtitle(texts, hint, entry) ?? [kind, year].filter(Boolean).join(SEPARATOR);
}
