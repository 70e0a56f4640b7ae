import { isMotionValue } from 'motion';
import type { MotionValue } from 'motion';
import { type ComponentProps, type CSSProperties, useLayoutEffect, useRef } from 'react';

type AnimatedNumber = number | MotionValue<number>;
/** In logical pixels, or a share of the box like "30%". */
type AnimatedLength = AnimatedNumber | string | MotionValue<string>;

interface Movement {
  readonly opacity?: AnimatedNumber;
  readonly scale?: AnimatedNumber;
  readonly x?: AnimatedLength;
  readonly y?: AnimatedLength;
}

interface AnimatedBoxProps extends Omit<ComponentProps<'div'>, 'ref' | 'style'> {
  readonly style: Omit<CSSProperties, keyof Movement | 'translate'> & Movement;
}

/** A box whose style follows animations without a redraw of React: all that pages need, and light. */
export function AnimatedBox({ style, ...others }: AnimatedBoxProps) {
  const element = useRef<HTMLDivElement>(null);
  const { opacity, scale, x, y, ...fixed } = style;
  useLayoutEffect(() => {
    const draw = () =>
      Object.assign(element.current!.style, presentStyle({ opacity, scale, x, y }));
    const stops = [opacity, scale, x, y].map((value) =>
      isMotionValue(value) ? value.on('change', draw) : undefined,
    );
    // It may have moved on since it was drawn.
    draw();
    return () => {
      for (const stop of stops) stop?.();
    };
  }, [opacity, scale, x, y]);
  return (
    <div
      {...others}
      ref={element}
      style={{ ...fixed, ...presentStyle({ opacity, scale, x, y }) }}
    />
  );
}

/** What rests where it belongs has no transform: that would soften texts and hold on to memory. */
function presentStyle({ opacity = 1, scale = 1, x = 0, y = 0 }: Movement) {
  const translate = `${lengthOf(x)} ${lengthOf(y)}`;
  const size = Number(valueOf(scale));
  return {
    opacity: String(valueOf(opacity)),
    scale: size === 1 ? 'none' : String(size),
    translate: translate === '0px 0px' ? 'none' : translate,
  };
}

function lengthOf(length: AnimatedLength): string {
  const value = valueOf(length);
  if (typeof value === 'string' && Number.parseFloat(value) !== 0) return value;
  return `${Number.parseFloat(String(value))}px`;
}

function valueOf(value: AnimatedLength): number | string {
  return typeof value === 'object' ? value.get() : value;
}
