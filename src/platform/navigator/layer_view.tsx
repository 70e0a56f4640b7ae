import { useLayoutEffect, useRef } from 'react';
import type { KeyboardEvent, ReactNode } from 'react';
import { AnimatedBox } from '../animation/animated_box.tsx';
import type { Layer } from './layer.ts';
import type { MountedPage } from './mounted_page.ts';
import styles from './navigator_view.module.css';

interface LayerViewProps {
  readonly page: MountedPage;
  readonly layer: Layer;
  readonly children: ReactNode;
}

/** A layer's content over the barrier that keeps taps from what lies below. */
export function LayerView({ page, layer, children }: LayerViewProps) {
  const root = useRef<HTMLDivElement>(null);
  // Keys must reach the layer even when nothing in it takes the focus.
  useLayoutEffect(() => {
    const element = root.current;
    if (!element?.contains(document.activeElement)) element?.focus({ preventScroll: true });
  }, []);

  const dismiss = () => {
    if (layer.isDismissible) page.close();
  };
  const closeOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.nativeEvent.isComposing) return;
    event.stopPropagation();
    // One press closes one layer, however long the key is held.
    if (!event.repeat) dismiss();
  };
  return (
    <div ref={root} className={styles.layer} tabIndex={-1} onKeyDown={closeOnEscape}>
      <AnimatedBox
        className={styles.barrier}
        style={{ opacity: page.animation.value, background: layer.barrierColor }}
        onClick={dismiss}
      />
      <div className={styles.place} style={{ placeItems: layer.placeItems }}>
        <div className={styles.content}>{children}</div>
      </div>
    </div>
  );
}
