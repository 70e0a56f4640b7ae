/*
 * Offers the workbench a details page for a TV, with a button in the header and two rows of cards
 * below it. The sample data mixes complete cards with ones that lack a subtitle, role, name or
 * photo, so the fallbacks can be seen side by side. A row of 40 posters makes for long scrolling.
 */
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { DetailsScrollView } from '../layout/details_scroll_view.tsx';
import { CastMemberCard } from './cast_member_card.tsx';
import { SearchResultCard } from './search_result_card.tsx';
import { TitledCardRail } from './titled_card_rail.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Details with rows of cards',
    surfaces: ['tv'],
    // Runs only when the item is shown. That is why it can use `posters` and `actors`, which are
    // constants set further down; reading them while the module loads would throw.
    render: () => (
      <DetailsScrollView
        header={
          <div style={{ padding: 30, width: 'fit-content' }}>
            <TvFocusable region="tv-page" borderRadius={18} isEntryPoint autofocus>
              <div style={{ padding: 16 }}>Play</div>
            </TvFocusable>
          </div>
        }
        sections={[
          <TitledCardRail key="similar" title="More like this" rowHeight={330} cards={posters} />,
          <TitledCardRail key="cast" title="Cast" rowHeight={210} cards={actors} />,
        ]}
      />
    ),
  },
];

/**
 * Has no size of its own, so it shows how a card stretches whatever it is given.
 */
const picture = <div style={{ background: 'linear-gradient(160deg, #3a5a80, #18202f)' }} />;

/**
 * Every third card, from index 0 on, has no subtitle; index 1 has '1981' and is the only one with
 * an overlay.
 */
const posters = Array.from({ length: 40 }, (_, index) => (
  <div key={index} style={{ width: 170 }}>
    <SearchResultCard
      label={`poster ${index}`}
      title={`The Lighthouse Keeper, part ${index + 1}`}
      subtitle={index % 3 === 0 ? undefined : `${1980 + index}`}
      placeholder={picture}
      overlay={index === 1 && <div style={{ padding: 8 }}>New</div>}
    />
  </div>
));

/**
 * The empty name has no role either and gets '?' for an avatar. 'Émile' shows the picture, while
 * the first two fall back to 'A' and 'M'. Names are the keys, so they must differ.
 */
const actors = ['Ada Lovelace', 'Maximiliane von Hohenberg-Sternfeld', '', 'Émile'].map(
  (name, index) => (
    <CastMemberCard
      key={name}
      name={name}
      role={index === 2 ? undefined : 'The keeper of the lighthouse'}
      photo={index === 3 ? picture : undefined}
    />
  ),
);
