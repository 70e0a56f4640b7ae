/*
 * Draws the window's root: the router's pages once the boot state has a router and the surface is
 * settled, otherwise the single gate screen. The boot state and router come from one provider, the
 * surface and locale from two others, and all of them meet here to choose between the two
 * branches. Around either branch lie the theme, the connection notice and the TV focus scope, so
 * these stay mounted when a gate opens. Effects on the document handle input, the page language
 * and the removal of the start element, and then let the remaining screens load.
 */
import { useEffect, useLayoutEffect } from 'react';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { QUIT_NOTICE } from '../../core/notifications/quit_app.ts';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { TvPlayerGate } from '../../native_player/tv_player/screen/tv_player_gate.tsx';
import { DarkCover } from '../../orvy_design/motion/dark_cover.tsx';
import { AppNotificationOverlay } from '../../orvy_design/notices/app_notification_overlay.tsx';
import { SnackBarHost } from '../../orvy_design/notices/snack_bar_host.tsx';
import { ThemeScope } from '../../orvy_design/theme/theme_scope.tsx';
import { untilFirstPicture } from '../../platform/frames/until_first_picture.ts';
import {
  ConnectionNotice,
  type ConnectionNoticeProps,
} from '../../platform/host_connection/connection_notice.tsx';
import { NavigatorView } from '../../platform/navigator/navigator_view.tsx';
import type { Router } from '../../platform/navigator/router.ts';
import { type AsyncValue, valueKey } from '../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { TvFocusScope } from '../../tv_focus/scope/tv_focus_scope.tsx';
import { goBack } from '../back/go_back.ts';
import { useSystemBackKey } from '../back/use_system_back_key.ts';
import { loadScreensWhenIdle } from '../routes/lazy_screen.tsx';
import { TvPlayerScreen } from '../routes/screens.tsx';
import styles from './app_root.module.css';
import { BootGateContent } from './boot/boot_gate_content.tsx';
import type { GateBootState, RoutedBootState } from './boot/boot_state.ts';
import { dragToScroll } from './drag_to_scroll.ts';
import { hideBrowserMenu } from './hide_browser_menu.ts';
import { waitUntilHomeReady } from './home_ready.ts';
import { ignoreStrayClicks } from './ignore_stray_clicks.ts';
import { keepSideButtons } from './keep_side_buttons.ts';
import { rootContentProvider } from './root_content.ts';
import { RootOverlays } from './root_overlays.tsx';

/**
 * Shown in place of a routed boot state while the surface is still undecided, because
 * BootGateContent accepts gate states only.
 */
const LOADING: GateBootState = { kind: 'loading' };

/** The one view that is always there. */
export function AppRoot({ connection }: Pick<ConnectionNoticeProps, 'connection'>) {
  // The router is absent while a gate is closed, so its presence, not the kind of the boot state,
  // picks the branch below.
  const { bootState, router } = useProvider(rootContentProvider);
  const surface = useProvider(surfaceDetectionProvider);
  const isTv = surface.value === 'tv';
  const locale = useProvider(uiLocaleProvider);
  // A layout effect, so the language is set on the document before the browser paints texts in it.
  useLayoutEffect(() => {
    document.documentElement.lang = locale;
  }, [locale]);
  // Each of these four effects hands its result back to React as the cleanup, and the empty
  // dependency list ties the handlers to the life of this component.
  useEffect(() => dragToScroll(document), []);
  useEffect(() => keepSideButtons(document), []);
  useEffect(() => hideBrowserMenu(document), []);
  useEffect(() => ignoreStrayClicks(document), []);
  // With a router only the surface can still hold things up; without one only the loading gate
  // does. So 'legalRequired' ends the start even while the surface is unknown, whereas 'ready'
  // with an unknown surface doesn't.
  const isStarting = router ? isUndecided(surface) : bootState.kind === 'loading';
  // Runs before the paint that shows the first real content, so the start element and that content
  // aren't seen one after the other with a gap. If the element is already gone, nothing happens.
  useLayoutEffect(() => {
    if (!isStarting) document.getElementById('start')?.remove();
  }, [isStarting]);
  const providers = useProviders();
  // The other pages come after the home's rows.
  const isHomeNext = bootState.kind === 'ready';
  // Nothing is loaded ahead while starting. When the boot state turns to or from 'ready', the
  // cleanup of the earlier wait runs first and a new wait begins with the other condition.
  useEffect(() => {
    if (isStarting) return undefined;
    return loadScreensWhenIdle(isHomeNext ? waitUntilHomeReady(providers) : untilFirstPicture());
  }, [isStarting, isHomeNext, providers]);
  // Undefined without a router: a gate has no page to go back from.
  const onBack = router && (() => void goBack(providers, router));
  // On a TV the remote control takes them.
  useSystemBackKey(isTv ? undefined : onBack);
  return (
    <ThemeScope isTvLayout={isTv}>
      <ConnectionNotice connection={connection} language={locale}>
        <TvFocusScope isTv={isTv} onBack={onBack}>
          {router && !isUndecided(surface) ? (
            <AppRootView bootState={bootState} router={router} isTv={isTv} />
          ) : (
            <BootGateContent bootState={router ? LOADING : bootState} />
          )}
          {/* The other notices belong to the pages of the app itself; to quit works before them, too. */}
          {bootState.kind !== 'ready' && (
            <AppNotificationOverlay surface={surface.value ?? 'mobile'} only={QUIT_NOTICE} />
          )}
        </TvFocusScope>
      </ConnectionNotice>
    </ThemeScope>
  );
}

/** Drawn for another surface, a page would only flash by. */
function isUndecided({ hasValue, hasError }: AsyncValue<AppSurface>): boolean {
  // A failed detection counts as decided, or the loader would stay for good. The surface then has
  // no value, so isTv is false and the pages are drawn without the TV layout.
  return !hasValue && !hasError;
}

interface AppRootViewProps {
  readonly bootState: RoutedBootState;
  readonly router: Router;
  readonly isTv: boolean;
}

/** Fades in from the dark at the start, and whenever another part of the app takes over. */
function AppRootView({ bootState, router, isTv }: AppRootViewProps) {
  // The element is built once and placed in one of several wrappers below. When the wrapper
  // changes, as from 'profileGate' to 'ready' where RootOverlays comes around it, React mounts the
  // pages anew. The cover is keyed by the boot state, so a new state gets a new cover.
  const navigator = <NavigatorView router={router} />;
  const pages = isTv ? <TvPlayerGate Screen={TvPlayerScreen}>{navigator}</TvPlayerGate> : navigator;
  return (
    <div className={styles.root}>
      <SnackBarHost>
        {bootState.kind === 'ready' ? <RootOverlays layers={router}>{pages}</RootOverlays> : pages}
      </SnackBarHost>
      <DarkCover key={valueKey(bootState)} />
    </div>
  );
}
