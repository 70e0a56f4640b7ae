import type { ReactNode } from 'react';
import type { PageKind } from './page.ts';

/** What lies over pages until it is closed: a dialog, a sheet, a menu. */
export interface Layer {
  readonly kind: PageKind;
  readonly content: ReactNode;
  readonly barrierColor?: string;
  /** Whether Escape and a tap beside it close it. Back always does. */
  readonly isDismissible: boolean;
  /** Where the content lies, as CSS `place-items`. */
  readonly placeItems: string;
}

export interface LayerOptions extends Partial<Omit<Layer, 'content'>> {
  /** The shell whose stack gets the layer; the lowest stack, over everything, when left out. */
  readonly shellKey?: string;
}
