import { StreamCandidate } from '../candidates/stream_candidate.ts';

/** What a stream is heard or read in, as far as anything tells: the same text for those that speak alike. */
export function speechOf(candidate: StreamCandidate): string {
  const { language, isSubtitled } = StreamCandidate.version(candidate);
  const speech = language || (candidate.likelyLanguage ?? '');
  return isSubtitled ? `${speech} subtitled` : speech;
}
