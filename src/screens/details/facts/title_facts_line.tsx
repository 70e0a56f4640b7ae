import { HeroMetaLine } from '../../../orvy_design/hero/hero_meta_line.tsx';
import type { DetailsModel } from '../details_model.ts';
import { MAX_GENRES } from './title_facts.ts';

/** What a wide page says of its title in few words. */
export function TitleFactsLine({ model: { facts, details } }: { model: DetailsModel }) {
  const genres = details.genres.slice(0, MAX_GENRES);
  return <HeroMetaLine metaParts={facts} rating={details.rating} tags={genres} />;
}
