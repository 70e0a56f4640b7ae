import type { ChosenStream } from '../candidates/chosen_stream.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { type CandidateRanking, isSure } from './compare_candidates.ts';

type Test = (candidate: StreamCandidate) => boolean;

/** Behind a sign addons tell how many people share a stream, which changes by the hour. */
const SHARERS = /\p{Extended_Pictographic}\uFE0F?\s*\d+(?![\p{L}\d.,])/gu;

/**
 * How far streams are from what a title was played in: first comes the same one or its series, then others in the same
 * language and kind, from its source if possible. All are equal once that no longer has the title.
 */
export function distanceFromChosen(
  candidates: readonly StreamCandidate[],
  { savesData }: Pick<CandidateRanking, 'savesData'>,
  { id, isGone, version: known }: ChosenStream = {},
): (candidate: StreamCandidate) => number {
  // Another device tells but the id, and a panel's episodes may have been read since.
  const read = candidates.find((one) => isGone && one.id === id && one.seriesId !== undefined);
  const version = known ?? (read && StreamCandidate.version(read));
  const ofSource = candidates.filter(({ sourceId }) => sourceId === version?.sourceId);
  if (!version || ofSource.length === 0) return () => 0;

  const isAlike: Test = (candidate) => {
    const { language, isSubtitled } = StreamCandidate.version(candidate);
    return language === version.language && isSubtitled === version.isSubtitled;
  };
  const name = nameOf(version);
  const isCalledSo: Test = (one) => nameOf(one) === name && isAlike(one);
  // Addons call their streams by their places.
  const withId = ofSource.filter((one) => one.id === id && (!isGone || isCalledSo(one)));
  const same = new Set(withId.length > 0 ? withId : ofSource.filter(isCalledSo));
  // Nothing else tells that the source still has a film.
  const isFilm = ofSource.every(({ mediaKind }) => mediaKind === 'movie');
  if (isGone && isFilm && same.size === 0) return () => 0;

  const isOfSeries: Test = ({ seriesId, sourceId, wasChosen }) =>
    seriesId !== undefined &&
    (isGone ? seriesId === version.seriesId && sourceId === version.sourceId : wasChosen === true);
  return (candidate) => {
    const speaksSo = version.language !== '' && isAlike(candidate) && isSure(candidate);
    // What was begun in 4K at home would cost a lot on the way.
    if (savesData) return speaksSo ? 0 : 3;
    if (isOfSeries(candidate) && isAlike(candidate) && isSure(candidate)) return 0;
    // A film that was only called alike may have been chosen by mistake.
    if (same.has(candidate) && isSure({ ...candidate, wasChosen: false })) return 0;
    if (!speaksSo) return 3;
    return candidate.sourceId === version.sourceId ? 1 : 2;
  };
}

function nameOf({ label }: Pick<StreamCandidate, 'label'>): string {
  return label.replace(SHARERS, '');
}
