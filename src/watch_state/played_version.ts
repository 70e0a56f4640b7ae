import { enumeration, type ValueOf } from '../core/enumeration/enumeration.ts';
import {
  isJsonObject,
  optionalFlag,
  optionalNumber,
  optionalText,
  textMember,
} from '../platform/json/json_object.ts';

/** In what a title is played, which outlasts the stream itself. */
export interface PlayedVersion {
  /** "fr", "en,fr" or "multi"; empty when none is told. */
  readonly language: string;
  /** The language is only read. */
  readonly isSubtitled: boolean;
  readonly sourceId: string;
  /** Panels keep these numbers, playlists may change them. */
  readonly seriesId?: number;
  /** What the source calls the stream: its file, if an addon tells one. */
  readonly label: string;
  /** All that an addon writes of it: a server, say, that has the next episode, too. Earlier versions kept none. */
  readonly about?: string;
  /** Of the title, under which the source was found to have it. */
  readonly name?: string;
  /** How large the picture of an addon's stream is. */
  readonly quality?: string;
  /** What an addon calls all episodes that are alike. */
  readonly group?: string;
}

export const PlayedVersion = {
  /** When it has exactly one. */
  languageOf({ language = '' }: Partial<PlayedVersion> = {}): string | undefined {
    return /^(?!multi$)[^,]+$/.exec(language)?.[0];
  },
};

/** In the same language, and heard or read. */
export function speaksAlike(one: PlayedVersion, other: PlayedVersion): boolean {
  return one.language === other.language && one.isSubtitled === other.isSubtitled;
}

/** Whether the viewer chose this very stream by hand, or another one that speaks like it: mostly on another device. */
const ChoicePlace = enumeration('ChoicePlace', ['here', 'elsewhere']);
type ChoicePlace = ValueOf<typeof ChoicePlace>;

/** What a title was played in, known on this device alone. As JSON it is written as it stands. */
export interface KeptVersion extends PlayedVersion {
  /** When people stayed with it, in milliseconds; none for a glance. */
  readonly keptAt?: number;
  /** None for what started unasked. */
  readonly chosen?: ChoicePlace;
  /** It was chosen while every byte counted. */
  readonly savesData?: boolean;
  /** What the viewer would rather have heard at that time. */
  readonly wantedLanguage?: string;
  /** When the film came out or the series began, so that nobody waits for it again. */
  readonly titleYear?: string;
}

export function readKeptVersion(text = ''): KeptVersion | undefined {
  try {
    const json: unknown = JSON.parse(text);
    if (!isJsonObject(json)) return undefined;
    const sourceId = optionalText(json, 'sourceId');
    if (sourceId === undefined) return undefined;
    return {
      language: textMember(json, 'language', ''),
      isSubtitled: json['isSubtitled'] === true,
      sourceId,
      seriesId: optionalNumber(json, 'seriesId'),
      label: textMember(json, 'label', ''),
      about: optionalText(json, 'about'),
      name: optionalText(json, 'name'),
      quality: optionalText(json, 'quality'),
      group: optionalText(json, 'group'),
      keptAt: optionalNumber(json, 'keptAt'),
      chosen: ChoicePlace.fromText(json['chosen']),
      savesData: optionalFlag(json, 'savesData'),
      wantedLanguage: optionalText(json, 'wantedLanguage'),
      titleYear: optionalText(json, 'titleYear'),
    };
  } catch {
    return undefined;
  }
}
