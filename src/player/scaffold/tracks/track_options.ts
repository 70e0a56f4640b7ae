import { languageTableByCode } from '../../../core/languages/language_names.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { MediaTrack, TrackKind } from '../../../platform/media/media_state.ts';
import {
  dedupeTrackLabel,
  hasReleaseTag,
  isForcedLabel,
  labelHasUnknownWords,
  languageCodeFor,
  sharedLabel,
} from '../../../titles/language/track_labels.ts';

const CHANNEL_LAYOUTS: Readonly<Record<number, string>> = {
  1: '1.0',
  2: '2.0',
  6: '5.1',
  8: '7.1',
};

/** A track as the menus show it. */
export interface TrackOption {
  readonly label: string;
  readonly detail?: string;
  readonly languageCode?: string;
  /** Translates only what is foreign in the film. */
  readonly forced: boolean;
}

type TrackWords = Pick<
  OrvyL10n['playerControls'],
  'track' | 'forced' | 'audioDescription' | 'hardOfHearing'
>;

/** What a track is called that has such a mark, but no title of its own; in the first two cases by the engine. */
const MARKS: ReadonlyMap<string | undefined, 'audioDescription' | 'hardOfHearing'> = new Map([
  ['visual impaired', 'audioDescription'],
  ['hearing impaired', 'hardOfHearing'],
  ['HI', 'hardOfHearing'],
]);

type TrackDescription = Omit<MediaTrack, 'id' | 'isSelected'>;

/** One option for each track, in order, with labels that can be told apart. */
export function buildTrackOptions(
  kind: TrackKind,
  tracks: readonly TrackDescription[],
  words: TrackWords,
): readonly TrackOption[] {
  const shared = sharedLabel(tracks);
  const counts = new Map<string, number>();
  return tracks.map((track, index) =>
    dedupeTrackLabel(trackOption(kind, track, index + 1, shared, words), counts),
  );
}

function trackOption(
  kind: TrackKind,
  { title, language, channels, codec, isForced }: TrackDescription,
  position: number,
  shared: string | undefined,
  words: TrackWords,
): TrackOption {
  const trimmed = title?.trim();
  const ownTitle = trimmed && trimmed !== shared && !hasReleaseTag(trimmed) ? trimmed : undefined;
  const mark = MARKS.get(ownTitle);
  // A sound that is called "HI" is Hindi.
  const tellsLanguage = kind === 'audio' || !mark;
  const languageCode = languageCodeFor(language, tellsLanguage ? ownTitle : undefined);
  const forced = isForcedLabel(ownTitle);
  const languageName = languageCode && languageNameOf(languageCode);
  const more = mark ? words[mark] : ownTitle;
  const isCode = ownTitle?.toLowerCase() === languageCode;
  const saysMore = !isCode && labelHasUnknownWords(ownTitle) ? more : undefined;
  const label = languageName ?? saysMore ?? words.track(position);
  const details = [languageName && saysMore, channelLayout(channels), codecName(codec)];
  return {
    label: forced || isForced ? `${label} (${words.forced})` : label,
    detail: details.filter(Boolean).join(' · ') || undefined,
    languageCode,
    forced,
  };
}

function languageNameOf(code: string): string {
  const name = languageTableByCode.get(code)?.nativeName ?? code;
  return name.charAt(0).toUpperCase() + name.slice(1);
}

function channelLayout(channels: number | undefined): string | undefined {
  return channels ? (CHANNEL_LAYOUTS[channels] ?? `${channels}ch`) : undefined;
}

function codecName(codec: string | undefined): string | undefined {
  return codec?.trim().split('/').at(-1)?.toUpperCase();
}
