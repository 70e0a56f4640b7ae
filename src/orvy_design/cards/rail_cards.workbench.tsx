/*
 * Samples of the card rails for the workbench, one item for each kind of surface. All of them draw
 * from the same sixteen numbers, and simple remainders of a number decide which card lacks a
 * picture, a rating or a progress. So one look at a rail shows its full cards beside the sparse
 * ones, and the same card has the same gap each time.
 */
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { HomeContinueRail } from '../rails/home_continue_rail.tsx';
import { PagedRail } from '../rails/paged_rail.tsx';
import { TvPosterRail } from '../rails/tv_poster_rail.tsx';
import { CardImageSlot } from './card_image_slot.tsx';
import { ContinueCard } from './continue_card.tsx';
import { EpisodeRowCard } from './episode_row_card.tsx';
import { PosterCard } from './poster_card.tsx';
import { RankedPosterCard } from './ranked_poster_card.tsx';
import { TitledPosterCard } from './titled_poster_card.tsx';

/**
 * Spreads the numbers over distinct file names: 3 gives one that ends in `poster_410003.jpg`. Two
 * cards of a rail thus never share a picture.
 */
const poster = (number: number) => `https://image.tmdb.org/t/p/w342/poster_${410_000 + number}.jpg`;
const still = (number: number) =>
  `https://image.tmdb.org/t/p/w780/backdrop_${410_000 + number}.jpg`;
/**
 * 1 to 16, not from 0: the numbers serve as ranks, as parts in the titles and as divisors of the
 * progress.
 */
const numbers = Array.from({ length: 16 }, (_, index) => index + 1);
const nothing = () => {};

/**
 * `render` is a function, so the cards of an item are created only when it is called.
 */
export const items: readonly WorkbenchItem[] = [
  { name: 'Rails for the mouse', surfaces: ['desktop'], render: () => <DesktopRails /> },
  {
    name: 'Poster rail of a TV',
    surfaces: ['tv'],
    // Parts 3, 6, 9, 12 and 15 have no rating, since their remainder by 3 is 0; the others show
    // 7.25.
    render: () => (
      <div style={{ padding: 30 }}>
        <TvPosterRail
          title="Evening · Popular"
          cards={numbers.map((number) => (
            <CardImageSlot
              key={number}
              title={`The Lighthouse Keeper, part ${number}`}
              posterUrl={poster(number)}
              rating={number % 3 ? 7.25 : undefined}
              year="2021"
              onTap={nothing}
            />
          ))}
        />
      </div>
    ),
  },
  {
    name: 'Continue rail of a phone',
    surfaces: ['mobile'],
    // Six cards with a progress from 1/8 = 0.125 to 6/8 = 0.75, inside the range of 0 to 1 that
    // the model asks for. Card 4 has no picture, card 2 is busy, and just 1, 3 and 5 have a
    // subtitle.
    render: () => (
      <HomeContinueRail
        title="Continue watching"
        isTablet={false}
        infoLabel="View details"
        entries={numbers.slice(0, 6).map((number) => ({
          id: String(number),
          title: `The Lighthouse Keeper, part ${number}`,
          progress: number / 8,
          imageUrl: number % 4 ? still(number) : undefined,
          subtitle: number % 2 ? 'S01E04' : undefined,
          isBusy: number === 2,
        }))}
        onOpen={nothing}
        onLongPress={nothing}
        onInfo={nothing}
      />
    ),
  },
];

/**
 * Stacks the rails in a box that scrolls by itself, as together they are taller than most windows.
 */
function DesktopRails() {
  // Spread first into each rail, so that a prop written after it wins: the ranked rail replaces
  // the gap of 16 by 8.
  const rail = { gap: 16, inset: 52, backLabel: 'Previous', forwardLabel: 'Next' };
  // In the first rail each third caption is an empty string and each fourth progress is undefined;
  // card 15 comes closest to the end with 15/16 = 0.9375. The ranked rail stops at 10 to suit its
  // title. The drama rail begins at index 2, which is part 3, and its `cardWidth` of 176 has to
  // equal the `width` of its cards. Episodes 1 and 2 are watched, while 3 is both begun and up
  // next. Of the two people, one lacks a photo and the other a role.
  return (
    <div style={{ height: '100%', overflow: 'auto' }}>
      <Column>
        <PagedRail
          {...rail}
          title="Continue watching"
          height={251}
          cards={numbers.map((number) => (
            <ContinueCard
              key={number}
              title={`The Lighthouse Keeper, part ${number}`}
              subtitle="Movie · 2021"
              caption={number % 3 ? '42 min left' : ''}
              progress={number % 4 ? number / 16 : undefined}
              imageUrl={number === 5 ? undefined : still(number)}
              isBusy={number === 2}
              onTap={nothing}
              onInfo={nothing}
              infoLabel="More Info"
              onClear={nothing}
              clearLabel="Clear progress"
            />
          ))}
        />
        <PagedRail
          {...rail}
          title="Top 10 today"
          gap={8}
          height={280}
          cards={numbers.slice(0, 10).map((number) => (
            <RankedPosterCard
              key={number}
              rank={number}
              title="The Lighthouse Keeper"
              posterUrl={poster(number)}
              onTap={nothing}
            />
          ))}
        />
        <PagedRail
          {...rail}
          title="Drama"
          height={344}
          begin={{ index: 2, cardWidth: 176 }}
          cards={numbers.map((number) => (
            <PosterCard
              key={number}
              title={`The Lighthouse Keeper, part ${number}`}
              subtitle="Movie · 2021"
              width={176}
              posterUrl={number === 4 ? undefined : poster(number)}
              onTap={nothing}
            />
          ))}
        />
        <PagedRail
          {...rail}
          title="Episodes"
          height={320}
          cards={numbers.map((number) => (
            <EpisodeRowCard
              key={number}
              episodeLabel={`E${number}`}
              title="The Long Tide"
              overview="Somebody comes back, and the lamp is out. Nobody knows who lit it the night before."
              stillUrl={still(number)}
              isWatched={number < 3}
              progress={number === 3 ? 0.4 : undefined}
              isUpNext={number === 3}
              badgeText="Up next"
              onTap={nothing}
              onOptions={nothing}
              optionsLabel="Episode options"
            />
          ))}
        />
        <div style={{ paddingInline: 52 }}>
          <Row>
            <TitledPosterCard name="Ada Quill" role="The keeper" />
            <TitledPosterCard
              name="Tomas Wren"
              photoUrl="https://image.tmdb.org/t/p/w185/portrait_1.jpg"
            />
          </Row>
        </div>
      </Column>
    </div>
  );
}
