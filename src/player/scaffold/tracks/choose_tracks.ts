import type { SubtitleMode } from '../../../core/settings/setting_choices.ts';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import { preferredLanguageOf } from '../../../titles/language/preferred_language.ts';
import {
  isCommentaryLabel,
  isDescriptionLabel,
  isOriginalLabel,
  isSignsLabel,
  languageCodeFor,
} from '../../../titles/language/track_labels.ts';
import { buildTrackOptions } from './track_options.ts';

export const NO_TRACK = 'no';

const NO_WORDS = { track: () => '', forced: '', audioDescription: '', hardOfHearing: '' };

/** What the viewer wants to hear and read; in the language of the app where no other is told. */
export interface TrackWishes {
  readonly interfaceLanguage: string;
  readonly preferredAudioLanguage?: string;
  readonly subtitleLanguage?: string;
  readonly subtitleMode: SubtitleMode;
}

/** The audio track to play; none without a choice. */
export function preferredAudioTrack(
  tracks: readonly MediaTrack[],
  wishes: TrackWishes,
): MediaTrack | undefined {
  const wanted = wantedAudioLanguage(wishes);
  const best = bestOf(tracks, (track) => [
    isCommentaryLabel(track.title),
    languageOf(track) !== wanted,
    tellsPictures(track),
    !track.isDefault,
  ]);
  const heard = tracks.find(({ isSelected }) => isSelected);
  if (!best || !heard || isSameSound(heard, best)) return heard ?? best;
  const isForOthers = isCommentaryLabel(heard.title) || tellsPictures(heard);
  return isForOthers || languageOf(best) === wanted ? best : heard;
}

/** The subtitles to show, which may be "no"; none when too little is known to change anything. */
export function preferredSubtitleTrack(
  tracks: readonly MediaTrack[],
  audio: MediaTrack | undefined,
  wishes: TrackWishes,
): string | undefined {
  if (wishes.subtitleMode === 'off') return NO_TRACK;
  const wanted = wantedSubtitleLanguage(wishes);
  const heard = audio && languageOf(audio);
  // Only those to whom it is foreign call it the original.
  if (!heard && !isOriginalLabel(audio?.title)) return undefined;
  if (heard === wanted) return NO_TRACK;
  return subtitlesIn(wanted, tracks)?.id ?? NO_TRACK;
}

/** The subtitles that a viewer who asks for some is most likely to want. */
export function likelySubtitleTrack(
  tracks: readonly MediaTrack[],
  wishes: TrackWishes,
): MediaTrack | undefined {
  return subtitlesIn(wantedSubtitleLanguage(wishes), tracks) ?? tracks[0];
}

function subtitlesIn(
  wanted: string | undefined,
  tracks: readonly MediaTrack[],
): MediaTrack | undefined {
  const options = buildTrackOptions('subtitle', tracks, NO_WORDS);
  const readable = tracks.filter((_track, index) => {
    const { languageCode, forced } = options[index]!;
    return preferredLanguageOf(languageCode) === wanted && !forced;
  });
  return bestOf(readable, ({ title, isForced = false }) => [
    isCommentaryLabel(title),
    isSignsLabel(title),
    isForced,
  ]);
}

/** The first of those with the least against them; what is named first weighs most. */
function bestOf(
  tracks: readonly MediaTrack[],
  against: (track: MediaTrack) => readonly boolean[],
): MediaTrack | undefined {
  const weightOf = (track: MediaTrack): number =>
    against(track).reduce((weight, isSo) => 2 * weight + Number(isSo), 0);
  return tracks.toSorted((a, b) => weightOf(a) - weightOf(b))[0];
}

/** But maybe of another quality: lists of parts have each sound in several. */
export function isSameSound(one: MediaTrack, other: MediaTrack): boolean {
  return (
    one.language === other.language &&
    one.title === other.title &&
    one.isDefault === other.isDefault &&
    one.isDescribed === other.isDescribed
  );
}

function tellsPictures({ isDescribed, title }: MediaTrack): boolean {
  return isDescribed === true || isDescriptionLabel(title);
}

function wantedAudioLanguage({
  interfaceLanguage,
  preferredAudioLanguage,
}: TrackWishes): string | undefined {
  return preferredLanguageOf(preferredAudioLanguage) ?? preferredLanguageOf(interfaceLanguage);
}

function wantedSubtitleLanguage({
  interfaceLanguage,
  subtitleLanguage,
}: TrackWishes): string | undefined {
  return preferredLanguageOf(subtitleLanguage) ?? preferredLanguageOf(interfaceLanguage);
}

/** As titles have it, since tracks mark Norwegian as "nor", "nob" or "nno". */
function languageOf({ language, title }: MediaTrack): string | undefined {
  return preferredLanguageOf(languageCodeFor(language, title));
}
