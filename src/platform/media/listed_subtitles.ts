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
  const entries = entriesOf(tracks);
  const offered = listed.map(({ title, language, isDefault, isForced }, index) => ({
    type: 'sub',
    id: FIRST_ID + index,
    title,
    lang: language,
    default: isDefault,
    forced: isForced,
    selected: givenTrack(tracks, `${FIRST_ID + index}`)?.isSelected === true,
  }));
  return [...entries.filter(({ external }) => external !== true), ...offered];
}

interface GivenTrack {
  readonly id: string;
  readonly isSelected: boolean;
}

/** What the engine has made of listed subtitles: it was given their id as a title. */
export function givenTrack(
  tracks: PlainData | undefined,
  listedId: string,
): GivenTrack | undefined {
  const entry = entriesOf(tracks).find(
    ({ external, title }) => external === true && title === listedId,
  );
  if (typeof entry?.id !== 'number') return undefined;
  return { id: `${entry.id}`, isSelected: entry.selected === true };
}

function entriesOf(tracks: PlainData | undefined): readonly TrackEntry[] {
  return Array.isArray(tracks) ? (tracks as readonly TrackEntry[]) : [];
}
