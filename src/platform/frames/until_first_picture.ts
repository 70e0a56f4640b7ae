import { isHidden, listenToHiding } from './visibility.ts';

/**
 * Ends when the first text or picture is on the screen, a while after the page has drawn it: what runs before slows
 * that down. A hidden window has none to wait for.
 */
export function untilFirstPicture(): Promise<void> {
  return new Promise((resolve) => {
    if (isHidden()) {
      resolve();
      return;
    }
    const end = () => {
      observer.disconnect();
      stopListening();
      resolve();
    };
    const observer = new PerformanceObserver((paints) => {
      if (paints.getEntriesByName('first-contentful-paint').length > 0) end();
    });
    const stopListening = listenToHiding(end);
    observer.observe({ type: 'paint', buffered: true });
  });
}
