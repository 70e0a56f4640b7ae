import { cubic, curves, interval } from '../../platform/animation/curves.ts';

const ZOOM_IN = 0.12;
const ZOOM_OUT = 0.06;
/** Where art begins that fades in by itself, without its page. */
const START = 0.33;

const fadesOut = interval(0.6, 1, cubic(...curves.easeIn));
const fadesIn = interval(START, 0.9, cubic(...curves.easeOut));
const settles = interval(START, 1, cubic(...curves.emphasised));
const shrinks = cubic(0.42, 0, 0.58, 1);

interface BackdropMoment {
  /** How far the page has come, 0 to 1. */
  readonly page: number;
  readonly isPageLeaving: boolean;
  /** How far art has come that appears without its page; 1 when it needn't. */
  readonly fadeIn: number;
  /** How far a page without art has come over it. */
  readonly cover: number;
}

interface BackdropWay {
  readonly extent: number;
  /** Extent of the same art on the page below, from which it grows. */
  readonly startExtent: number | undefined;
  /** Whether the page below shows another picture. */
  readonly isKeyChanged: boolean;
}

/** How art looks on its way in or out. */
export function backdropLookAt(moment: BackdropMoment, way: BackdropWay) {
  const { page, isPageLeaving, fadeIn, cover } = moment;
  const { extent, startExtent, isKeyChanged } = way;
  const progress = isPageLeaving || fadeIn === 1 ? page : START + (1 - START) * fadeIn;
  const presence = isPageLeaving ? fadesOut(progress) : fadesIn(progress);
  const size = isPageLeaving ? shrinks(progress) : settles(progress);
  const zoom = isPageLeaving ? ZOOM_OUT * (1 - presence) : ZOOM_IN * (1 - size);
  return startExtent === undefined
    ? { opacity: presence * (1 - cover), scale: isKeyChanged ? 1 + zoom : 1, extent }
    : { opacity: 1 - cover, scale: 1, extent: startExtent + (extent - startExtent) * size };
}
