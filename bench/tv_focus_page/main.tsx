/*
 * Renders the TV shell around a scrolling page of 20 rows with 15 cards each, so that the focus
 * can be moved about without the app's data. A card that gains the focus reports its name through
 * cardsOf to Home, which registers colours under that name. Everything is mounted once into the
 * root element, inside the theme and focus scopes.
 */
import { useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { SearchResultCard } from '../../src/orvy_design/cards/search_result_card.tsx';
import { TitledCardRail } from '../../src/orvy_design/cards/titled_card_rail.tsx';
import {
  useBackdropArtRegistry,
  useTvAmbientRegistry,
} from '../../src/orvy_design/page_art/page_art_scopes.ts';
import { shellDestinations } from '../../src/orvy_design/shells/shell_destinations.ts';
import { TvNavigationShell } from '../../src/orvy_design/shells/tv/tv_navigation_shell.tsx';
import { ThemeScope } from '../../src/orvy_design/theme/theme_scope.tsx';
import { TvFocusScope } from '../../src/tv_focus/scope/tv_focus_scope.tsx';

const ROWS = 20;
const CARDS_IN_ROW = 15;

/**
 * One gradient serves as backdrop, colours and placeholder of every card, so no image file has to
 * load for them.
 */
const picture = <div style={{ height: '100%', background: 'linear-gradient(#345, #123)' }} />;

/** As on the home page: art behind it, and the colours of the card that has the focus. */
function Home() {
  // State keeps the same object for the life of the component. A fresh one on each render would
  // run the effect below again each time and register under a new owner.
  const [owner] = useState({});
  const backdrop = useBackdropArtRegistry();
  const ambient = useTvAmbientRegistry();
  // What register returns becomes the effect's cleanup.
  useEffect(
    () => backdrop?.register(owner, { key: 'art', view: picture, extent: 300 }, undefined),
    [owner, backdrop],
  );
  const showColours = (name: string) => ambient?.register(owner, name, picture, undefined);
  return (
    <div style={{ height: '100%', padding: '0 48px', overflow: 'hidden auto' }}>
      {Array.from({ length: ROWS }, (_, row) => (
        <TitledCardRail
          key={row}
          title={`Row ${row}`}
          rowHeight={315}
          cards={cardsOf(row, showColours)}
        />
      ))}
    </div>
  );
}

function cardsOf(row: number, onFocus: (name: string) => void) {
  return Array.from({ length: CARDS_IN_ROW }, (_, index) => {
    // Row and place make the name unique, such as 3:7, so it can be the key as well. Only 0:0 has
    // the sum 0 and takes the focus at the start.
    const name = `${row}:${index}`;
    return (
      <div key={name} style={{ width: 170 }}>
        <SearchResultCard
          title={name}
          label={name}
          autofocus={row + index === 0}
          placeholder={picture}
          onFocusChange={(hasFocus) => hasFocus && onFocus(name)}
        />
      </div>
    );
  });
}

const destinations = shellDestinations.map(({ path, icon }) => ({
  label: path,
  icon,
  isSelected: path === '/home',
  // Choosing a destination does nothing, so the page stays on its cards.
  onSelect: () => {},
}));

const container = document.querySelector('#root');
if (!container) throw new Error('The page has no place to show the cards');
createRoot(container).render(
  <ThemeScope isTvLayout>
    <TvFocusScope isTv>
      <TvNavigationShell location="/home" isBare={false} destinations={destinations}>
        <Home />
      </TvNavigationShell>
    </TvFocusScope>
  </ThemeScope>,
);
