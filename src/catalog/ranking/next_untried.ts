import type { Address } from '../../platform/address/address.ts';
import { serverOf } from '../../platform/address/server_of.ts';
import { mayBeNotice, readinessRank } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { speechOf } from './speech_of.ts';

/**
 * What goes on for a stream that has failed, of those that are left in their order. Who has waited for a silent server
 * asks another one next, as long as that has the same language.
 */
export function nextUntried(
  untried: readonly StreamCandidate[],
  silent: Address | undefined,
): StreamCandidate | undefined {
  const [first] = untried;
  if (!first || !silent) return first;
  const isElsewhere = ({ url }: StreamCandidate): boolean => serverOf(url) !== serverOf(silent);
  const speaksSo = (one: StreamCandidate): boolean => speechOf(one) === speechOf(first);
  const isReady = (one: StreamCandidate): boolean =>
    readinessRank(one) <= readinessRank(first) && !mayBeNotice(one);
  return untried.find((one) => isElsewhere(one) && speaksSo(one) && isReady(one)) ?? first;
}
