/*
 * Fills the home when there are no titles: banners, a panel that says so and, for somebody with
 * channels, a button to them. The page can still be pulled to refresh, which runs refreshHome on
 * the current providers.
 */
import live from '@material-symbols/svg-400/rounded/live_tv.svg';
import movie from '@material-symbols/svg-400/rounded/movie-fill.svg';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { PullToRefresh } from '../../orvy_design/layout/pull_to_refresh.tsx';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { OrvyStateAction } from '../../orvy_design/state_panel/state_actions.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { refreshHome } from './actions/refresh_home.ts';
import styles from './home_screen.module.css';
import { HomeBanners } from './status/home_banners.tsx';

/** In the place of titles that nobody has. Leads to the channels, if there are any. */
export function EmptyHome({ hasChannels }: { readonly hasChannels: boolean }) {
  const { home, shell } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const surface = useProvider(appSurfaceProvider);
  // Built on each render but handed to the panel just when hasChannels is true. Otherwise the
  // spread adds nothing, and the panel has neither a message nor a button.
  const toChannels: OrvyStateAction = {
    label: shell.live,
    icon: live,
    focusId: 'home:live',
    // It takes over from what stood here; whoever went to the rail stays there.
    autofocus: false,
    onPressed: () => router.go('/live'),
  };
  // PullToRefresh gets back what refreshHome returns. The surface goes into data-surface, for the
  // stylesheet to tell the layouts apart.
  return (
    <PullToRefresh onRefresh={() => refreshHome(providers)}>
      <div className={styles.empty} data-surface={surface}>
        <HomeBanners isCentred />
        <OrvyStatePanel
          density="page"
          tone="neutral"
          icon={movie}
          title={home.noTitles}
          {...(hasChannels && { message: home.channelsAreInLive, primaryAction: toChannels })}
        />
      </div>
    </PullToRefresh>
  );
}
