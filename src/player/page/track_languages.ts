/*
 * Derives the languages for choosing tracks: sound follows the viewer's language, subtitles their
 * own. Both are normalized to codes. Each run makes a new object, so sameValue decides whether
 * anything has changed for those who watch.
 */
import { normalizeLanguageCode } from '../../core/languages/language_names.ts';
import { provider, sameValue } from '../../platform/providers/providers.ts';
import {
  ownLanguageProvider,
  viewerLanguageProvider,
} from '../../titles/language/viewer_language.ts';
import type { TrackWishes } from '../scaffold/tracks/choose_tracks.ts';

type TrackLanguages = Pick<TrackWishes, 'preferredAudioLanguage' | 'subtitleLanguage'>;

/** In what the viewer hears and reads, by the codes that players know. */
export const trackLanguagesProvider = provider<TrackLanguages>(
  (ref) => ({
    preferredAudioLanguage: normalizeLanguageCode(ref.watch(viewerLanguageProvider)),
    subtitleLanguage: normalizeLanguageCode(ref.watch(ownLanguageProvider)),
  }),
  { equals: sameValue },
);
