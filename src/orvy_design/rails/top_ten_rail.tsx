/*
 * Makes numbered poster cards of at most the first ten items and leaves their layout to PhoneRail.
 * The title and the inset pass through to it as they came.
 */
import { type Poster, PosterTile } from '../cards/poster_tile.tsx';
import { PhoneRail } from './phone_rail.tsx';
import { posterHeroTag } from './poster_hero_tag.ts';
import type { PosterRailProps } from './poster_rail.tsx';
import styles from './top_ten_rail.module.css';

/**
 * Also gives the height of the strip: 134 * 1.5 = 201 pixels.
 */
const WIDTH = 134;

/** The first ten titles with their numbers, which the posters half cover. */
export function TopTenRail<Item extends Poster>(props: PosterRailProps<Item>) {
  const { items, heroTagPrefix, onOpen, ...rail } = props;
  return (
    <PhoneRail
      {...rail}
      height={WIDTH * 1.5}
      gap={4}
      cards={items.slice(0, 10).map((item, index) => {
        // Made once for the tile and for `onOpen`, so both name the same poster. It is undefined
        // without a prefix.
        const heroTag = posterHeroTag(heroTagPrefix, index, item);
        // The key belongs on this outer element, as it is the one that stands in the array.
        return (
          <div key={item.key} className={styles.slot}>
            <span className={styles.rank} aria-hidden>
              {index + 1}
            </span>
            <PosterTile
              title={item.title}
              posterUrl={item.posterUrl}
              width={WIDTH}
              heroTag={heroTag}
              onTap={() => onOpen(item, heroTag)}
            />
          </div>
        );
      })}
    />
  );
}
