import { type RefObject, useEffect, useRef } from 'react';

/** Hears of every press that begins outside of the element, whatever comes of it. */
export function useOutsideTap<T extends Element>(onOutsideTap: () => void): RefObject<T | null> {
  const inside = useRef<T>(null);
  const latest = useRef(onOutsideTap);
  useEffect(() => {
    latest.current = onOutsideTap;
  });
  useEffect(() => {
    const listen = ({ target }: PointerEvent) => {
      if (!(target instanceof Node && inside.current?.contains(target))) latest.current();
    };
    window.addEventListener('pointerdown', listen, { capture: true });
    return () => window.removeEventListener('pointerdown', listen, { capture: true });
  }, []);
  return inside;
}
