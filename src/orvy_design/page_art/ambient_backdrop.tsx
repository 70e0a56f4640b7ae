import { useEffect, useState } from 'react';
import { curves } from '../../platform/animation/curves.ts';
import { cssGradientOf } from '../backdrop/gradient_scrim.tsx';
import { pageBackdropLayers } from '../theme/page_backdrop_layers.ts';
import { CrossFade } from './cross_fade.tsx';
import styles from './page_art.module.css';
import type { TvAmbientRegistry } from './tv_ambient_registry.ts';

const FADE_MS = 420;
const REST_MS = 150;

/** Over the picture, from the top down. */
const scrim = [
  'linear-gradient(#090b11, #090b1166 18%, #090b1166 82%, #090b11)',
  'radial-gradient(circle 125cqmin at 20% 45%, #090b1199, #090b11f2)',
  ...gradientsOf(0.45),
].join(', ');
const plain = gradientsOf(1).join(', ');

/** What lies behind all pages: the colours of the picture that the page on top is about. */
export function AmbientBackdrop({ registry }: { registry: TvAmbientRegistry }) {
  const current = useCurrentArt(registry);
  return (
    <div className={`${styles.layer} ${styles.screen}`} aria-hidden>
      <CrossFade
        viewKey={current?.key ?? 'ambient:none'}
        durationMs={FADE_MS}
        ease={curves.easeOut}
      >
        {/* One layer, so that a fade has no more to lay over each other than it must. */}
        <div className={styles.ambient}>
          {current?.view}
          <div className={styles.fill} style={{ backgroundImage: current ? scrim : plain }} />
        </div>
      </CrossFade>
    </div>
  );
}

function gradientsOf(strength: number): readonly string[] {
  return pageBackdropLayers(strength).map(cssGradientOf).toReversed();
}

/** Follows once the focus rests: a held arrow passes many pictures, and a fade each would slow it down. */
function useCurrentArt(registry: TvAmbientRegistry) {
  const [current, setCurrent] = useState(registry.current);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const follow = () => {
      clearTimeout(timer);
      timer = setTimeout(() => setCurrent(registry.current), REST_MS);
    };
    follow();
    const stopListening = registry.subscribe(follow);
    return () => {
      stopListening();
      clearTimeout(timer);
    };
  }, [registry]);
  return current;
}
