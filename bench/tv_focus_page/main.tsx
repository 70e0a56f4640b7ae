import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { ThemeScope } from '../../src/orvy_design/theme/theme_scope.tsx';
import { afterNextFrame } from '../../src/platform/frames/after_next_frame.ts';
import { TvFocusScope } from '../../src/tv_focus/scope/tv_focus_scope.tsx';
import { TvShellRegionView } from '../../src/tv_focus/scope/tv_shell_region_view.tsx';
import { TvFocusable } from '../../src/tv_focus/tv_focusable.tsx';

declare global {
  interface Window {
    /** One for each move of the focus, from the key to the frame that shows it. */
    focusTimesMs: number[];
  }
}

const ROWS = 15;
const CARDS_IN_ROW = 20;

window.focusTimesMs = [];
window.addEventListener(
  'keydown',
  ({ timeStamp }) => {
    const before = document.activeElement;
    afterNextFrame(() => {
      if (document.activeElement !== before) {
        window.focusTimesMs.push(performance.now() - timeStamp);
      }
    });
  },
  { capture: true },
);

function Card({ label, autofocus }: { label: string; autofocus: boolean }) {
  const [hasFocus, setHasFocus] = useState(false);
  return (
    <div style={{ flex: 'none', width: 140, color: hasFocus ? '#fff' : '#aaa' }}>
      <TvFocusable
        region="tv-page"
        label={label}
        autofocus={autofocus}
        borderRadius={14}
        focusScale={1.08}
        onFocusChange={setHasFocus}
      >
        <div style={{ height: 200, background: 'linear-gradient(#345, #123)' }} />
      </TvFocusable>
      {label}
    </div>
  );
}

const container = document.querySelector('#root');
if (!container) throw new Error('The page has no place to show the cards');
createRoot(container).render(
  <ThemeScope isTvLayout>
    <TvFocusScope isTv>
      <TvShellRegionView>
        <div style={{ height: '100%', overflowY: 'auto' }}>
          {Array.from({ length: ROWS }, (_row, row) => (
            <div key={row} style={{ display: 'flex', gap: 16, padding: 8, overflowX: 'auto' }}>
              {Array.from({ length: CARDS_IN_ROW }, (_card, card) => (
                <Card key={card} label={`${row}:${card}`} autofocus={row + card === 0} />
              ))}
            </div>
          ))}
        </div>
      </TvShellRegionView>
    </TvFocusScope>
  </ThemeScope>,
);
