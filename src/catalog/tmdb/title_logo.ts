import { tmdbImageUrl } from '../../orvy_design/artwork/tmdb_image_url.ts';
import {
  isJsonObject,
  type JsonObject,
  objectsIn,
  optionalNumber,
  optionalText,
} from '../../platform/json/json_object.ts';

interface Logo {
  readonly path: string;
  readonly rank: number;
  readonly votes: number;
}

/** The logo to show in a language: its own first, then English, then those without words. */
export function bestLogoUrl(answer: JsonObject, language: string): string | undefined {
  const images = isJsonObject(answer['images']) ? answer['images'] : answer;
  const [best] = objectsIn(images, 'logos')
    .flatMap((logo) => readLogo(logo, language))
    .toSorted((a, b) => a.rank - b.rank || b.votes - a.votes);
  return tmdbImageUrl('w500', best?.path);
}

/** Drawings are left out: their server has them in no smaller size. */
function readLogo(json: JsonObject, language: string): Logo[] {
  const path = optionalText(json, 'file_path') ?? '';
  if (path === '' || path.toLowerCase().endsWith('.svg')) return [];
  const rank = rankOf(optionalText(json, 'iso_639_1') ?? '', language);
  return [{ path, rank, votes: optionalNumber(json, 'vote_average') ?? 0 }];
}

function rankOf(logoLanguage: string, language: string): number {
  if (logoLanguage === language) return 0;
  if (logoLanguage === 'en') return 1;
  return logoLanguage === '' ? 2 : 3;
}
