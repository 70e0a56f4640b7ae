/*
 * Shows a warning with one way out, the home page, when there is no request to play. The surface
 * decides only the space around the panel; texts and action are the same everywhere.
 */
import errorIcon from '@material-symbols/svg-400/rounded/error-fill.svg';
import { appSurfaceOf } from '../../core/environment/surface_detection.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';

/**
 * Keyed by surface, so that ROOM[surface] needs no fallback. The four TV values run top, right,
 * bottom, left.
 */
const ROOM = {
  tv: '32px 48px 32px 30px',
  desktop: '0 24px 28px',
  mobile: '0 16px 16px',
} as const;

/** Stands in the player's place when nothing is there to play. */
export function PlaybackUnavailablePage() {
  const texts = useTexts().player;
  const router = useRouter();
  const surface = appSurfaceOf(useProviders());
  return (
    <div style={{ height: '100%', padding: ROOM[surface] }}>
      <OrvyStatePanel
        tone="warning"
        density="page"
        icon={errorIcon}
        title={texts.unavailable}
        message={texts.nothingPrepared}
        primaryAction={{
          label: texts.backHome,
          focusId: 'playback-missing:home',
          focusRegion: 'tv-page',
          // Goes to a fixed route, so it doesn't depend on how the viewer got here.
          onPressed: () => router.go('/home'),
        }}
      />
    </div>
  );
}
