import { colors, withAlpha } from './colors.ts';

const RED_GLOW_ALPHA = 0.2588;
const EMBER_GLOW_ALPHA = 0.302;

interface LinearLayer {
  readonly kind: 'linear';
  readonly stops: readonly { readonly color: string; readonly at: number }[];
}

/** Centre in box coordinates, (-1, -1) top left to (1, 1); radius as a share of the shorter side. */
interface GlowLayer {
  readonly kind: 'glow';
  readonly center: readonly [x: number, y: number];
  readonly radius: number;
  readonly color: string;
  readonly alpha: number;
}

export type BackdropLayers = readonly [LinearLayer, GlowLayer, GlowLayer];

/** What lies behind every page, from the lowest layer up; `intensity` fades all of it. */
export function pageBackdropLayers(intensity: number): BackdropLayers {
  return intensity === 1 ? fullLayers : makeLayers(intensity);
}

const fullLayers = makeLayers(1);

function makeLayers(intensity: number): BackdropLayers {
  const base = { pageTop: 0, surfaceDeep: 0.44, pageBase: 1 } as const;
  return [
    {
      kind: 'linear',
      stops: Object.entries(base).map(([name, at]) => ({
        color: withAlpha(colors[name as keyof typeof base], intensity),
        at,
      })),
    },
    glow(colors.brandRed, RED_GLOW_ALPHA * intensity, [-0.68, -1], 0.8),
    glow(colors.ember, EMBER_GLOW_ALPHA * intensity, [0.92, -0.88], 0.62),
  ];
}

function glow(
  color: string,
  alpha: number,
  center: GlowLayer['center'],
  radius: number,
): GlowLayer {
  return { kind: 'glow', center, radius, color: withAlpha(color, alpha), alpha };
}
