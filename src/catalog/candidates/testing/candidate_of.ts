import { Address } from '../../../platform/address/address.ts';
import type { StreamCandidate } from '../stream_candidate.ts';

/** A stream found by its number, in the given language or in none that is known. */
export function candidateOf(
  id: string,
  { language, ...values }: Partial<StreamCandidate> & { readonly language?: string } = {},
): StreamCandidate {
  return {
    id,
    sourceId: 's1',
    sourceName: 'Home',
    label: id,
    url: Address.parse(`http://films.test/${id}.mkv`)!,
    title: 'The Lamp at Grey Point',
    mediaKind: 'movie',
    protocol: 'progressive',
    headers: {},
    confidence: 0.99,
    languages: new Set(language === undefined ? [] : [language]),
    multiLanguage: false,
    matchKind: 'tmdbExact',
    languageSignal: language === undefined ? 'neutral' : 'explicit',
    episodes: [],
    ...values,
  };
}
