/*
 * Runs the player page by itself in the workbench, with one button for each test channel. The
 * bench has its own provider container, in which host and surface are replaced by those the
 * workbench passes in, and its own router with a page of buttons and the player page. A tap builds
 * a channel, turns it into a playback request and pushes that along with the player route, which
 * reads it back from the route's extra.
 */
import { useState } from 'react';
import { PlaybackRequest } from '../catalog/playback/playback_request.ts';
import { hostProvider } from '../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../core/environment/surface_detection.ts';
import { FilledButton } from '../orvy_design/controls/button.tsx';
import { SnackBarHost } from '../orvy_design/notices/snack_bar_host.tsx';
import { Address } from '../platform/address/address.ts';
import { NavigatorView } from '../platform/navigator/navigator_view.tsx';
import { instantKind } from '../platform/navigator/page.ts';
import { Router } from '../platform/navigator/router.ts';
import { useRouter } from '../platform/navigator/use_page.ts';
import { overrideValue, ProviderContainer } from '../platform/providers/providers.ts';
import { ProviderScope, useProviders } from '../platform/providers/react.tsx';
import type { LiveChannel } from '../sources/offer/live_channel.ts';
import type { WorkbenchItem } from '../workbench/workbench_item.ts';
import { liveChannelRequest } from './channels/live_channel_request.ts';
import { PlayerRoute } from './page/player_route.tsx';

/** The media of the stand-in partners, where the workbench starts them. */
const PARTNER = 'http://127.0.0.1:47810';

/**
 * Each key is both the button's label and the channel's name. Each path also becomes the channel's
 * id, so no two entries should share one.
 */
const CHANNELS = {
  'A channel': '/live/harbour.ts',
  'A channel that ends': '/live/ending.ts',
  'A channel that is not there': '/live/nothing.ts',
};

export const items: readonly WorkbenchItem[] = [
  { name: 'Player: films and channels', render: (bench) => <PlayerBench {...bench} /> },
];

function PlayerBench({ host, surface }: Parameters<WorkbenchItem['render']>[0]) {
  // The initialiser runs only when the bench mounts, so the container and its state outlast later
  // renders. A changed host or surface takes effect only after a new mount.
  const [providers] = useState(
    () =>
      new ProviderContainer({
        overrides: [overrideValue(hostProvider, host), overrideValue(appSurfaceProvider, surface)],
      }),
  );
  // Kept in state for the same reason: a router made on each render would fall back to the first
  // page and lose the open player.
  const [router] = useState(
    () =>
      new Router({
        routes: [
          { path: '/home', page: () => ({ kind: instantKind, content: <Choice /> }) },
          {
            path: '/player',
            // The extra is whatever was pushed with the route, here the request from the tapped
            // button.
            page: ({ extra }) => ({
              kind: instantKind,
              content: <PlayerRoute request={PlaybackRequest.of(extra)} />,
            }),
          },
        ],
        initialLocation: '/home',
        // A path that matches no route shows an empty page.
        errorPage: () => ({ kind: instantKind, content: null }),
      }),
  );
  return (
    <ProviderScope container={providers}>
      <SnackBarHost>
        <NavigatorView router={router} />
      </SnackBarHost>
    </ProviderScope>
  );
}

/**
 * Reads the providers and the router from context, so it works only inside the scope and the
 * navigator above.
 */
function Choice() {
  const providers = useProviders();
  const router = useRouter();
  // The request is awaited before the push, so the player page isn't opened until it has something
  // to play.
  const playChannel = async (name: string, path: string): Promise<void> => {
    const request = await liveChannelRequest(providers, channel(name, path));
    await router.push('/player', request);
  };
  return (
    <div style={{ display: 'grid', placeContent: 'center', gap: 12, height: '100%' }}>
      {Object.entries(CHANNELS).map(([name, path]) => (
        <FilledButton key={name} onPressed={() => void playChannel(name, path)}>
          {name}
        </FilledButton>
      ))}
    </div>
  );
}

/**
 * An address that can't be parsed becomes the empty one, so the field holds an address in either
 * case.
 */
function channel(name: string, path: string): LiveChannel {
  return {
    id: path,
    name,
    groupName: 'Workbench',
    streamUrl: Address.parse(PARTNER + path) ?? Address.empty,
    protocol: 'mpegTs',
    isAdult: false,
  };
}
