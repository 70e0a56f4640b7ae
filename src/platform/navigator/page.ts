import type { ComponentType, ReactNode } from 'react';
import type { ReadableAnimation } from '../animation/animation.ts';
import type { AnimationTimes } from '../animation/animation_controller.ts';

export interface TransitionProps {
  /** The page's own way in and out. */
  readonly animation: ReadableAnimation;
  /** The way of the page that covers it; at rest while `movesUnder` says no. */
  readonly covering: ReadableAnimation;
  readonly children: ReactNode;
}

/** How a page comes and goes. */
export interface PageKind extends AnimationTimes {
  readonly name?: string;
  /** Must keep its children mounted at one place. */
  readonly transition?: ComponentType<TransitionProps>;
  /** Whether nothing below shows through once it is in. When left out: a page yes, a layer no. */
  readonly isOpaque?: boolean;
  /** Whether the page moves while one of this kind covers it; always when left out. */
  readonly movesUnder?: (above: PageKind) => boolean;
  /**
   * Whether what it covers is only marked as out of reach, not `inert`: for that the browser would style each
   * element there anew, while people wait. Only for a TV, where all focus moves heed the mark.
   */
  readonly onlyMarksBelow?: boolean;
}

export interface Page {
  readonly kind: PageKind;
  readonly content: ReactNode;
}

export const instantKind: PageKind = { name: 'instant', durationMs: 0 };
