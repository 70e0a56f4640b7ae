import { useEffect, useState } from 'react';
import { isTyping } from './is_typing.ts';

/** Less is a bar of the browser. */
const LEAST_HEIGHT = 100;

/** How much of the window the device's own keyboard takes, in logical pixels; 0 while it is hidden. */
export function useKeyboardHeight(): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    let width = innerWidth;
    let fullHeight = innerHeight;
    const measure = () => {
      // A keyboard keeps the width: anything else turned or resized the window.
      const isSameWindow = isTyping() && width === innerWidth;
      fullHeight = Math.max(innerHeight, isSameWindow ? fullHeight : 0);
      width = innerWidth;
      // Some systems lay the keyboard over the page, others make the window smaller.
      const free = visualViewport ? visualViewport.height * visualViewport.scale : innerHeight;
      const covered = fullHeight - free;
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
