const PRESSED_BY_KEY = 'a, button, input:is([type="checkbox"], [type="radio"])';

/** A held key presses once: not again, and not what gets the focus while it is still down. */
export function ignoreHeldPresses(): () => void {
  const ignore = (event: KeyboardEvent) => {
    const isPress = event.key === 'Enter' || event.key === ' ';
    if (!event.repeat || !isPress || !(event.target instanceof Element)) return;
    if (event.target.matches(PRESSED_BY_KEY)) event.preventDefault();
  };
  window.addEventListener('keydown', ignore);
  return () => window.removeEventListener('keydown', ignore);
}
