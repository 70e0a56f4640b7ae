import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { isRunning } from '../../platform/animation/animation.ts';
import { cubic, curves } from '../../platform/animation/curves.ts';
import { prefersReducedMotion } from '../../platform/animation/reduced_motion.ts';
import { usePageAnimation } from '../../platform/navigator/use_page.ts';
import styles from './flying_picture.module.css';

interface FlyingPictureProps {
  /** The same on both pages. Without it the picture stays where it is. */
  readonly tag: string | undefined;
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

/** Flies over from the picture with its tag on the page before when its own page comes, and back when that goes. */
export function FlyingPicture({ tag, className, children }: FlyingPictureProps) {
  const element = useRef<HTMLDivElement>(null);
  useFlight(element, tag);
  return (
    <div ref={element} className={className} data-flight-tag={tag}>
      {children}
    </div>
  );
}

function useFlight(element: RefObject<HTMLElement | null>, tag: string | undefined): void {
  const page = usePageAnimation();
  useLayoutEffect(() => {
    if (tag === undefined || prefersReducedMotion()) return undefined;
    let flight: Flight | undefined;
    const follow = () => {
      if (isRunning(page)) flight ??= new Flight(element.current!, counterpartOf(element.current!));
      else {
        flight?.end();
        flight = undefined;
      }
      const way = page.value.get();
      // Fast at first and slow at last, there as well as back.
      flight?.moveTo(page.direction === 'reverse' ? 1 - bend(1 - way) : bend(way));
    };
    follow();
    const stops = [page.listenToStatus(follow), page.value.on('change', follow)];
    return () => {
      for (const stop of stops) stop();
      flight?.end();
    };
  }, [element, tag, page]);
}

function counterpartOf(own: HTMLElement): HTMLElement | undefined {
  const others = document.querySelectorAll<HTMLElement>('[data-flight-tag]');
  return [...others].find(
    (other) => other !== own && other.dataset['flightTag'] === own.dataset['flightTag'],
  );
}

const bend = cubic(...curves.standard);

/** A copy over both pages, which hides the two pictures as long as it is on its way. */
class Flight {
  private readonly copy: HTMLElement | undefined;
  private readonly hidden: readonly HTMLElement[] = [];
  private readonly from: DOMRect | undefined;
  private readonly to: DOMRect;

  constructor(own: HTMLElement, other: HTMLElement | undefined) {
    this.to = own.getBoundingClientRect();
    const picture = other?.querySelector('img') ?? own.querySelector('img');
    if (!other || !picture || !isInSight(this.to)) return;
    this.from = other.getBoundingClientRect();
    if (!isInSight(this.from)) return;
    const image = picture.cloneNode() as HTMLImageElement;
    image.decoding = 'sync';
    this.copy = document.createElement('div');
    this.copy.className = styles.flying!;
    this.copy.append(image);
    document.body.append(this.copy);
    this.hidden = [own, other];
    for (const element of this.hidden) element.style.visibility = 'hidden';
  }

  /** From the other page, 0, to its own, 1. */
  moveTo(share: number): void {
    const { copy, from, to } = this;
    if (!copy || !from) return;
    for (const side of ['left', 'top', 'width', 'height'] as const) {
      copy.style[side] = `${from[side] + (to[side] - from[side]) * share}px`;
    }
  }

  end(): void {
    this.copy?.remove();
    for (const element of this.hidden) element.style.visibility = '';
  }
}

function isInSight({ width, height, top, bottom }: DOMRect): boolean {
  return width > 0 && height > 0 && bottom > 0 && top < innerHeight;
}
