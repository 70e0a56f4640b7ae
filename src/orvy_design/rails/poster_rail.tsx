import { type Poster, PosterTile } from '../cards/poster_tile.tsx';
import { PhoneRail } from './phone_rail.tsx';
import { posterHeroTag } from './poster_hero_tag.ts';

const WIDTH = 124;

export interface PosterRailProps<Item extends Poster> {
  /** Left out where the page has one of its own. */
  readonly title?: string;
  readonly items: readonly Item[];
  /** Left and right, in logical pixels. */
  readonly inset?: number;
  /** Tells this rail's posters from the same ones elsewhere on the page; without it they don't fly. */
  readonly heroTagPrefix?: string;
  readonly onOpen: (item: Item, heroTag?: string) => void;
}

/** Titles in a row on a phone. */
export function PosterRail<Item extends Poster>(props: PosterRailProps<Item>) {
  const { items, heroTagPrefix, onOpen, ...rail } = props;
  return (
    <PhoneRail
      {...rail}
      height={WIDTH * 1.5}
      gap={12}
      cards={items.map((item, index) => {
        const heroTag = posterHeroTag(heroTagPrefix, index, item);
        return (
          <PosterTile
            key={item.key}
            title={item.title}
            posterUrl={item.posterUrl}
            width={WIDTH}
            heroTag={heroTag}
            onTap={() => onOpen(item, heroTag)}
          />
        );
      })}
    />
  );
}
