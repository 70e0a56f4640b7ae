import { createRoot } from 'react-dom/client';
import { SearchResultCard } from '../../src/orvy_design/cards/search_result_card.tsx';
import { TitledCardRail } from '../../src/orvy_design/cards/titled_card_rail.tsx';
import { ThemeScope } from '../../src/orvy_design/theme/theme_scope.tsx';
import { TvFocusScope } from '../../src/tv_focus/scope/tv_focus_scope.tsx';
import { TvShellRegionView } from '../../src/tv_focus/scope/tv_shell_region_view.tsx';

const ROWS = 20;
const CARDS_IN_ROW = 15;

const picture = <div style={{ background: 'linear-gradient(#345, #123)' }} />;

function cardsOf(row: number) {
  return Array.from({ length: CARDS_IN_ROW }, (_, index) => {
    const name = `${row}:${index}`;
    return (
      <div key={name} style={{ width: 170 }}>
        <SearchResultCard
          title={name}
          label={name}
          autofocus={row + index === 0}
          placeholder={picture}
        />
      </div>
    );
  });
}

const container = document.querySelector('#root');
if (!container) throw new Error('The page has no place to show the cards');
createRoot(container).render(
  <ThemeScope isTvLayout>
    <TvFocusScope isTv>
      <TvShellRegionView>
        <div style={{ height: '100%', padding: '0 48px', overflow: 'hidden auto' }}>
          {Array.from({ length: ROWS }, (_, row) => (
            <TitledCardRail key={row} title={`Row ${row}`} rowHeight={315} cards={cardsOf(row)} />
          ))}
        </div>
      </TvShellRegionView>
    </TvFocusScope>
  </ThemeScope>,
);
