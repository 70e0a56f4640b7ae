/*
 * Keeps the list of snack bars and hands the functions that change it to the views inside. A bar
 * is added by show, marked as leaving by the next one or by its own onClose, and removed only by
 * onGone, so an old bar can still animate out beside its successor.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { SnackBar } from './snack_bar.tsx';
import { SnackBarContext, type SnackBarContent } from './use_app_snack_bar.ts';

interface ShownSnackBar extends SnackBarContent {
  readonly id: number;
  readonly isLeaving: boolean;
}

/**
 * Shared by all hosts, and never reset, so a key isn't used twice.
 */
let count = 0;

/** Where the snack bars of all views inside appear, one at a time. */
export function SnackBarHost({ children }: { children: ReactNode }) {
  const [bars, setBars] = useState<readonly ShownSnackBar[]>([]);
  const [bottomInset, setBottomInset] = useState(0);
  // Stays the same object across renders, so a new bar doesn't re-render every reader of the
  // context.
  const place = useMemo(() => {
    const show = (content: SnackBarContent): void => {
      const bar = { ...content, id: ++count, isLeaving: false };
      // Works from the old list, since this closure is made only once: [1] becomes [1 leaving, 2].
      setBars((old) => [...old.map(leave), bar]);
    };
    return { show, setBottomInset };
  }, []);
  return (
    <SnackBarContext value={place}>
      {children}
      {bars.map(({ id, ...bar }) => (
        <SnackBar
          key={id}
          {...bar}
          bottomInset={bottomInset}
          onClose={() => setBars((old) => old.map((one) => (one.id === id ? leave(one) : one)))}
          onGone={() => setBars((old) => old.filter((one) => one.id !== id))}
        />
      ))}
    </SnackBarContext>
  );
}

function leave(bar: ShownSnackBar): ShownSnackBar {
  return { ...bar, isLeaving: true };
}
