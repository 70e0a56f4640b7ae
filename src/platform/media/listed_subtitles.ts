import type { PlainData } from '../host/plain_data.ts';

/** Subtitles that lie beside the film, and are read only when somebody chooses them. */
export interface ListedSubtitles {
  readonly title?: string;
  readonly language?: string;
  readonly isDefault: boolean;
  readonly isForced: boolean;
  /** All of them, as a WebVTT file; none when they can't be read. */
  read(): Promise<string | undefined>;
}

/** The engine counts its own tracks from 1. */
const FIRST_ID = 1000;

type TrackEntry = Readonly<Record<string, PlainData | undefined>>;

export function findListed(
  listed: readonly ListedSubtitles[],
  id: string,
): ListedSubtitles | undefined {
  return listed[Number(id) - FIRST_ID];
}

/** The engine's list of tracks with the listed ones in place of those that it was given. */
export function withListed(
  tracks: PlainData | undefined,
  listed: readonly ListedSubtitles[],
): PlainData {
  const entries = Array.isArray(tracks) ? (tracks as readonly TrackEntry[]) : [];
  // The engine was given their id as a title.
  const shownId = entries.find(
    ({ external, selected }) => external === true && selected === true,
  )?.title;
  const offered = listed.map(({ title, language, isDefault, isForced }, index) => ({
    type: 'sub',
    id: FIRST_ID + index,
    title,
    lang: language,
    default: isDefault,
    forced: isForced,
    selected: shownId === `${FIRST_ID + index}`,
  }));
  return [...entries.filter(({ external }) => external !== true), ...offered];
}
