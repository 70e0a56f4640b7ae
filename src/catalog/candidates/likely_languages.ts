import { isDubbedInto } from '../../titles/language/dubbed_languages.ts';
import { StreamCandidate } from './stream_candidate.ts';

/**
 * A source that has "Dexter" beside "Dexter VOSTFR", and nothing in another language, marks only what isn't dubbed: the
 * other one is likely in French.
 */
export function withLikelyLanguages(candidates: readonly StreamCandidate[]): StreamCandidate[] {
  const sourceIds = new Set(candidates.map(({ sourceId }) => sourceId));
  const languages = new Map(
    [...sourceIds].map((id) => [
      id,
      languageOnlyRead(candidates.filter(({ sourceId }) => sourceId === id)),
    ]),
  );
  return candidates.map((candidate) => {
    const likelyLanguage = languages.get(candidate.sourceId) ?? '';
    return mayBeIn(candidate, likelyLanguage) ? { ...candidate, likelyLanguage } : candidate;
  });
}

/**
 * The only language that these tell, if no stream tells to be spoken in it. Where films are hardly ever dubbed, the
 * others are foreign.
 */
function languageOnlyRead(candidates: readonly StreamCandidate[]): string | undefined {
  const told = candidates.filter(({ languageSignal }) => languageSignal === 'explicit');
  const languages = new Set(told.map((candidate) => StreamCandidate.singleLanguage(candidate)));
  const areRead = told.every(({ isSubtitled }) => isSubtitled);
  const [language = ''] = languages;
  return areRead && languages.size === 1 && isDubbedInto(language) ? language : undefined;
}

function mayBeIn(
  { languageSignal, isSubtitled, languages }: StreamCandidate,
  language: string,
): boolean {
  const isOpen = languageSignal === 'neutral' && !isSubtitled;
  return isOpen && language !== '' && (languages.size === 0 || languages.has(language));
}
