import { type RefObject, useCallback, useLayoutEffect, useRef } from 'react';

/** Scrolling ends at whole pixels, so up to one may stay out of reach. */
const UNREACHABLE_PX = 1;

/** Fades a row at the ends at which it can still be scrolled; the answer follows its scrolling. */
export function useEdgeFade(itemCount: number): [RefObject<HTMLDivElement | null>, () => void] {
  const row = useRef<HTMLDivElement>(null);
  const update = useCallback(() => {
    const element = row.current;
    const first = element?.firstElementChild?.getBoundingClientRect();
    const last = element?.lastElementChild?.getBoundingClientRect();
    if (!element || !first || !last) return;
    const { left, right } = element.getBoundingClientRect();
    const before = first.left < left - UNREACHABLE_PX;
    const after = last.right > right + UNREACHABLE_PX;
    element.style.maskImage = before || after ? fadeAt(before, after) : '';
  }, []);
  useLayoutEffect(() => {
    if (!row.current) return undefined;
    const sizes = new ResizeObserver(update);
    for (const element of [row.current, ...row.current.children]) sizes.observe(element);
    return () => sizes.disconnect();
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- new items are watched, too
  }, [update, itemCount]);
  return [row, update];
}

function fadeAt(before: boolean, after: boolean): string {
  const [start, end] = [before, after].map((isFading) =>
    isFading ? 'min(var(--fade, 24px), 50%)' : '0px',
  );
  return `linear-gradient(to right, transparent, #000 ${start}, #000 calc(100% - ${end}), transparent)`;
}
