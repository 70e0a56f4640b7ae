import { useSyncExternalStore } from 'react';
import './safe_area.css';

/** What the device's own bars and corners cover of a page, in logical pixels. */
export function useSafeArea(): { readonly top: number; readonly bottom: number } {
  return {
    top: useSyncExternalStore(listenToSize, () => read('--safe-area-top')),
    bottom: useSyncExternalStore(listenToSize, () => read('--safe-area-bottom')),
  };
}

function read(property: string): number {
  const style = getComputedStyle(document.documentElement);
  return Number.parseFloat(style.getPropertyValue(property)) || 0;
}

function listenToSize(listener: () => void): () => void {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}
