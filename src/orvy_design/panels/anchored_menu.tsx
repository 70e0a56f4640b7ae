import { flip, offset, shift, size, useFloating } from '@floating-ui/react';
import type { ReactNode } from 'react';
import { instantKind } from '../../platform/navigator/page.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import { adaptDialogForSurface } from '../dialogs/show_dialog.tsx';
import styles from './panels.module.css';

/** From the button, and from the edges of the screen. */
const GAP = 8;
const MARGIN = 16;

/** Opens a menu beside the button that it belongs to. Ends when it is closed, with what was chosen. */
export function showAnchoredMenu<T>(
  layers: Layers,
  button: Element | null,
  build: (close: (value?: T) => void) => ReactNode,
): Promise<T | undefined> {
  return layers.showLayer<T>(
    (close) => adaptDialogForSurface(<AnchoredMenu button={button}>{build(close)}</AnchoredMenu>),
    { kind: instantKind },
  );
}

function AnchoredMenu({ button, children }: { button: Element | null; children: ReactNode }) {
  const { refs, floatingStyles } = useFloating({
    strategy: 'fixed',
    placement: 'top-end',
    elements: { reference: button },
    middleware: [
      offset(GAP),
      flip(),
      shift({ padding: MARGIN }),
      size({
        padding: MARGIN,
        apply: ({ availableHeight, elements }) => {
          elements.floating.style.maxHeight = `${availableHeight}px`;
        },
      }),
    ],
  });
  return (
    <div ref={refs.setFloating} role="menu" className={styles.menu} style={floatingStyles}>
      {children}
    </div>
  );
}
