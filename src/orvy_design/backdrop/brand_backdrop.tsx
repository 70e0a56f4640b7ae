/*
 * Puts the gradients of the page theme behind its children, with nothing that moves.
 */
import type { ReactNode } from 'react';
import { pageBackdropLayers } from '../theme/page_backdrop_layers.ts';
import styles from './brand_backdrop.module.css';
import { cssGradientOf, GradientScrim } from './gradient_scrim.tsx';

/**
 * Worked out once when the module loads, as no property of the component has a say in them.
 */
const gradients = pageBackdropLayers(1).map(cssGradientOf);

/** What lies behind a full-screen page. */
export function BrandBackdrop({ children }: { children: ReactNode }) {
  return (
    <div className={styles.backdrop}>
      <GradientScrim gradients={gradients} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
