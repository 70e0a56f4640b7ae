import { useEffect, useMemo } from 'react';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { NamedTimers } from '../../../core/environment/named_timers.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import {
  ambientThumbnail,
  backdropArtFromUrl,
} from '../../../orvy_design/page_art/backdrop_art.tsx';
import {
  useBackdropArtRegistry,
  useTvAmbientRegistry,
} from '../../../orvy_design/page_art/page_art_scopes.ts';
import { usePageAnimation } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { prefetchTitleDetails } from '../../titles/prefetch_title_details.ts';

const REST_MS = 400;

type Pictures = Pick<TmdbListItem, 'backdropUrl' | 'posterUrl'>;

/** What the page does for the title that the remote's focus is on; the same object as long as it lives. */
export interface FocusedTitle {
  /** Gives the page the colours of its picture. */
  color(title: Pictures): void;
  /** The billboard has a picture of its own. */
  uncolor(): void;
  /** Has its page ready when the focus stays. */
  warmUp(title: TmdbListItem): void;
}

export function useFocusedTitle(owner: object): FocusedTitle {
  const providers = useProviders();
  const ambient = useTvAmbientRegistry();
  const backdrops = useBackdropArtRegistry();
  const pageAnimation = usePageAnimation();
  const timers = useMemo(() => new NamedTimers(providers.read(timerProvider)), [providers]);
  useEffect(
    () => () => {
      timers.cancelAll();
      ambient?.unregister(owner);
    },
    [timers, ambient, owner],
  );
  return useMemo(
    () => ({
      color({ backdropUrl, posterUrl }) {
        const url = backdropUrl ?? posterUrl;
        ambient?.register(owner, url, url && ambientThumbnail(url), pageAnimation);
      },
      uncolor() {
        ambient?.register(owner, undefined, null, pageAnimation);
      },
      warmUp(title) {
        timers.cancelAll();
        if (title.provider !== 'tmdb') return;
        timers.start('rest', REST_MS, () => {
          const url = title.backdropUrl ?? title.posterUrl;
          backdrops?.setPreview(owner, backdropArtFromUrl(url, 'warm:none', 0));
          void prefetchTitleDetails(providers, title);
        });
      },
    }),
    [owner, providers, ambient, backdrops, pageAnimation, timers],
  );
}
