import { useEffect, useState } from 'react';
import { viewSize } from './view_size.ts';

/** Less is a bar of the browser. */
const LEAST_HEIGHT = 100;

/** How much of the window the device's own keyboard takes, in logical pixels; 0 while it is hidden. */
export function useKeyboardHeight(): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const measure = () => {
      // Some systems lay the keyboard over the page, others make the window smaller.
      const free = visualViewport ? visualViewport.height * visualViewport.scale : innerHeight;
      const covered = viewSize().height - free;
      setHeight(covered >= LEAST_HEIGHT ? covered : 0);
    };
    window.addEventListener('resize', measure);
    visualViewport?.addEventListener('resize', measure);
    return () => {
      window.removeEventListener('resize', measure);
      visualViewport?.removeEventListener('resize', measure);
    };
  }, []);
  return height;
}
