/*
 * Remembers in a ref how to remove what the view has asked for, so that unmounting can drop it
 * without touching the work of others.
 */
import { useCallback, useEffect, useRef } from 'react';
import { afterNextFrame } from './after_next_frame.ts';

/** `afterNextFrame` for a view: what still waits when the view goes is dropped. */
export function useAfterNextFrame(): (work: () => void) => () => void {
  const removers = useRef(new Set<() => void>());
  useEffect(() => {
    const mine = removers.current;
    return () => {
      for (const remove of mine) remove();
      mine.clear();
    };
  }, []);
  return useCallback((work) => {
    const remove = afterNextFrame(() => {
      // Work that has run is forgotten, or the set would grow.
      removers.current.delete(remove);
      work();
    });
    removers.current.add(remove);
    return () => {
      removers.current.delete(remove);
      remove();
    };
  }, []);
}
