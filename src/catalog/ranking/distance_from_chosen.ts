import { type PlayedVersion, speaksAlike } from '../../watch_state/played_version.ts';
import { isSure } from '../candidates/match_rank.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { ChosenStream } from './chosen_stream.ts';
import { type CandidateRanking, isHeardIn, wantedLanguage } from './compare_candidates.ts';
import { distanceInAddons } from './distance_in_addons.ts';
import { failsAgain } from './known_failures.ts';
import { isWhollyWrittenAs } from './likeness.ts';

type Test = (candidate: StreamCandidate) => boolean;

/**
 * How far streams are from what a title was played in: first comes the same one or its series, then others in the same
 * language and kind, from its source if possible. All are equal once that no longer has the title.
 */
export function distanceFromChosen(
  candidates: readonly StreamCandidate[],
  ranking: CandidateRanking,
  { id, isGone, version: known, bond, savesData = false }: ChosenStream = {},
): (candidate: StreamCandidate) => number {
  // Another device tells but the id, and a panel's episodes may have been read since.
  const read = candidates.find((one) => isGone && one.id === id && one.seriesId !== undefined);
  const kept = known ?? (read && StreamCandidate.version(read));
  if (!kept) return () => 0;
  const version = asReadNow(kept, candidates);

  const wanted = wantedLanguage(ranking);
  const ofSource = candidates.filter(({ sourceId }) => sourceId === version.sourceId);
  // An addon may be silent this time. Others still have what was chosen, unless it was removed.
  const isOfAddon =
    ofSource.some(({ offer }) => offer !== undefined) ||
    (version.about !== undefined && ranking.priorities.has(version.sourceId));
  const isAlike: Test = (candidate) =>
    speaksAlike(StreamCandidate.version(candidate), version) ||
    // What started unasked may have taken the place of a dead stream, which often has other languages beside.
    (isOfAddon && bond !== 'unasked' && sharesSound(candidate, version, wanted));
  const speaksSo: Test = (one) => version.language !== '' && isAlike(one) && isSure(one);
  const isInOwn: Test = (one) =>
    isSure(one) && isHeardIn(one, wanted) && failsAgain(one, ranking.failures) !== 'surely';
  if (bond === 'unasked' && candidates.some(isInOwn)) return () => 0;
  // What was begun in 4K at home would cost a lot on the way, where people put up with less.
  const isOfOtherNetwork = savesData !== (ranking.savesData ?? false);
  if (bond || isOfOtherNetwork) return (candidate) => (speaksSo(candidate) ? 0 : 3);

  if (isOfAddon) {
    // What tells no language may be in any, which is all the same where nothing is in the viewer's own.
    const isTold = version.language !== '' || !candidates.some(isInOwn);
    return distanceInAddons(candidates, { id, version, isAlike, isTold });
  }
  if (ofSource.length === 0) return () => 0;

  // After a panel was read anew its streams may have others' ids.
  const hasName: Test = (one) => isAlike(one) && one.label === version.label;
  const withId = ofSource.filter((one) => one.id === id && (!isGone || hasName(one)));
  const same = new Set(withId.length > 0 ? withId : ofSource.filter(hasName));
  // Nothing else tells that a list still has a film.
  const isFilm = ofSource.every(({ mediaKind }) => mediaKind === 'movie');
  if (isGone && isFilm && same.size === 0) return () => 0;

  const isOfSeries: Test = ({ seriesId, sourceId, wasChosen }) =>
    seriesId !== undefined &&
    (isGone ? seriesId === version.seriesId && sourceId === version.sourceId : wasChosen === true);
  return (candidate) => {
    const isOfChosen = same.has(candidate) || (isOfSeries(candidate) && isAlike(candidate));
    if (isOfChosen && isSure(candidate)) return 0;
    if (!speaksSo(candidate)) return 3;
    return candidate.sourceId === version.sourceId ? 1 : 2;
  };
}

/** What is written the same speaks the same, whatever an earlier version took it for. */
function asReadNow(kept: PlayedVersion, candidates: readonly StreamCandidate[]): PlayedVersion {
  const isWrittenSo = isWhollyWrittenAs(kept);
  const same = candidates.find(
    (one) => one.offer && one.sourceId === kept.sourceId && isWrittenSo(one),
  );
  if (!same) return kept;
  const { language, isSubtitled } = StreamCandidate.version(same);
  return { ...kept, language, isSubtitled };
}

/** Addons tell all languages of a stream, and the next episode may have one more or less. */
function sharesSound(candidate: StreamCandidate, chosen: PlayedVersion, own = ''): boolean {
  const before = soundOf(chosen);
  const now = soundOf(StreamCandidate.version(candidate));
  // The viewer's own language plays first: who chose another one rather has a stream without.
  if (now.includes(own) !== before.includes(own)) return false;
  const heard = [own, 'en'].find((language) => before.includes(language));
  // English behind another language is for others, who hear theirs first.
  if (heard === 'en' && [...candidate.languages][0] !== 'en') return false;
  return now.some((language) => before.includes(language));
}

function soundOf({ language, isSubtitled }: PlayedVersion): readonly string[] {
  return isSubtitled ? [] : language.split(',');
}
