/*
 * Shows the artwork components in the workbench without a network or a host. Each group of
 * pictures runs in its own provider container, in which the image origin is replaced by a data
 * address that either holds a picture or fails. The components themselves are used unchanged, so
 * loading, fading and the error view behave as in the app.
 */
import { useState, type ReactNode } from 'react';
import { asyncProvider, override, ProviderContainer } from '../../platform/providers/providers.ts';
import { ProviderScope } from '../../platform/providers/react.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { BackdropZoomArt } from './backdrop_zoom_art.tsx';
import { imageOriginProvider } from './image_origin_provider.ts';
import { NetworkArtwork } from './network_artwork.tsx';

/**
 * The colours contain #, which encodeURIComponent turns into %23. So the # at the end of the
 * origin is the only one that begins a fragment.
 */
const PICTURE = `<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="900">
  <rect width="1600" height="900" fill="#23506e"/><circle cx="1000" cy="300" r="240" fill="#e9b44c"/>
  <path d="M0 900 500 400 900 760 1200 520 1600 900Z" fill="#1b2a33"/></svg>`;
/** What follows is only a fragment of it, so that every picture is this one. */
const WORKING_ORIGIN = `data:image/svg+xml,${encodeURIComponent(PICTURE)}#`;
/**
 * Names an image type but holds no bytes, so the browser can't decode it and reports an error.
 */
const BROKEN_ORIGIN = 'data:image/png,#';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Network artwork',
    render: () => (
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, padding: 16 }}>
        <Pictures origin={WORKING_ORIGIN}>
          {(['cover', 'contain', 'fill'] as const).map((fit) => (
            <Card key={fit}>
              <NetworkArtwork url="a" fit={fit} fadeInMs={120} />
            </Card>
          ))}
        </Pictures>
        <Pictures origin={BROKEN_ORIGIN}>
          <Card>
            <NetworkArtwork url="a" />
          </Card>
          <Card>
            <NetworkArtwork url="a" errorView="No picture" />
          </Card>
        </Pictures>
      </div>
    ),
  },
  {
    name: 'Backdrop zoom art',
    surfaces: ['desktop'],
    render: () => (
      <Pictures origin={WORKING_ORIGIN}>
        <BackdropZoomArt url="a" />
      </Pictures>
    ),
  },
];

function Pictures(props: { origin: string; children: ReactNode }) {
  // The container is made once, on the first render, and keeps the origin of that time. Made on
  // each render, it would lose the loaded state every time.
  const [container] = useState(
    () =>
      new ProviderContainer({
        overrides: [
          override(
            imageOriginProvider,
            asyncProvider(() => props.origin),
          ),
        ],
      }),
  );
  return <ProviderScope container={container}>{props.children}</ProviderScope>;
}

/**
 * The frame is upright, 150 by 225, while the picture is 16:9. That makes the difference between
 * cover, contain and fill visible.
 */
function Card(props: { children: ReactNode }) {
  return (
    <div style={{ width: 150, height: 225, overflow: 'hidden', borderRadius: 14 }}>
      {props.children}
    </div>
  );
}
