import { useSyncExternalStore } from 'react';
import { cssGradientOf, GradientScrim } from '../backdrop/gradient_scrim.tsx';
import { pageBackdropLayers } from '../theme/page_backdrop_layers.ts';
import { CrossFade } from './cross_fade.tsx';
import styles from './page_art.module.css';
import type { TvAmbientRegistry } from './tv_ambient_registry.ts';

const FADE_MS = 420;

const gradients = [
  ...pageBackdropLayers(0.45).map(cssGradientOf),
  'radial-gradient(circle 125cqmin at 20% 45%, #090b1199, #090b11f2)',
  'linear-gradient(#090b11, #090b1166 18%, #090b1166 82%, #090b11)',
];

/** The colours of the picture that a page is about, deep behind it. */
export function AmbientBackdrop({ registry }: { registry: TvAmbientRegistry }) {
  const current = useSyncExternalStore(registry.subscribe, () => registry.current);
  return (
    <div className={styles.layer} aria-hidden>
      <CrossFade viewKey={current?.key ?? 'ambient:none'} durationMs={FADE_MS}>
        {current?.view}
      </CrossFade>
      <div className={styles.scrim} data-shown={current !== undefined}>
        <GradientScrim gradients={gradients} />
      </div>
    </div>
  );
}
