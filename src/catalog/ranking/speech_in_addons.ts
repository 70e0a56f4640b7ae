import { type PlayedVersion, speaksAlike } from '../../watch_state/played_version.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { speechOf } from './speech_of.ts';

type Test = (candidate: StreamCandidate) => boolean;

/**
 * Whether a stream speaks as the chosen one did. Addons tell all languages of a stream, and an episode of the same
 * release may have one more or less.
 */
export function speaksInAddonsAs(
  version: PlayedVersion,
  candidates: readonly StreamCandidate[],
  wanted = '',
): Test {
  const speaksSo: Test = (one) => speaksAlike(StreamCandidate.version(one), version);
  const sound = soundOf(version);
  const hasOwn = sound.includes(wanted);
  const heard = hasOwn ? [wanted] : sound;
  // The viewer's own language plays first: who chose another one rather has a stream without.
  const avoidsOwn = !hasOwn && candidates.some(speaksSo);
  const sharesSound: Test = (one) => {
    const other = soundOf(StreamCandidate.version(one));
    return other.some((each) => heard.includes(each)) && !(avoidsOwn && other.includes(wanted));
  };
  const called = candidates.filter((one) => one.offer && one.wasChosen && sharesSound(one));
  // Some addons call all their files alike: then "Ita English" is no "English", which begins so.
  const isOneRelease = new Set(called.map(speechOf)).size === 1;
  const beginsSo: Test = ({ languages }) => heard.includes([...languages][0] ?? '');
  const release = new Set(isOneRelease ? called : called.filter(beginsSo));
  // Whoever hears their own language minds no others beside it.
  const isEnough = hasOwn && wanted !== 'en';
  return (one) => speaksSo(one) || release.has(one) || (isEnough && sharesSound(one));
}

function soundOf({ language, isSubtitled }: PlayedVersion): readonly string[] {
  return isSubtitled ? [] : language.split(',');
}
