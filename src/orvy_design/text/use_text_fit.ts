import { useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { textFitter, type FitRule } from './text_fitter.ts';

/**
 * How the text is shown in the width of the element that takes the reference; nothing while it is
 * shown as it stands. `look` is what changes the element's text style, such as its class.
 */
export function useTextFit<Fit>(
  text: string,
  rule: FitRule<Fit>,
  look: string,
): [RefObject<HTMLSpanElement | null>, Fit | undefined] {
  const element = useRef<HTMLSpanElement>(null);
  const [shown, setShown] = useState<{ text: string; fit: Fit }>();
  useLayoutEffect(
    () =>
      textFitter().watch(element.current!, text, rule, (fit) =>
        setShown(fit === undefined ? undefined : { text, fit }),
      ),
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- another look, another fit
    [text, rule, look],
  );
  return [element, shown?.text === text ? shown.fit : undefined];
}
