/*
 * Chooses what surrounds the pages by the detected surface: the rail for a TV, a search field for
 * phone and desktop, or a notice when detection failed.
 */
import type { ReactNode } from 'react';
import {
  fallbackSurfaceProvider,
  surfaceDetectionProvider,
} from '../../core/environment/surface_detection.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { SearchShell } from './search_shell.tsx';
import { SurfaceUnknownNotice } from './surface_unknown_notice.tsx';
import { TvShell } from './tv_shell.tsx';
import { useLiveReturnRoute } from './use_live_return_route.ts';

/** Surrounds the pages of the app by what their surface has for getting around. */
export function NavigationShell({ children }: { children: ReactNode }) {
  const detection = useProvider(surfaceDetectionProvider);
  const fallback = useProvider(fallbackSurfaceProvider);
  // Stands before the early return because hooks must run in the same order in every render.
  useLiveReturnRoute();
  // An error beside an earlier value doesn't count: the shell stays, and the pages in it stay
  // mounted.
  if (detection.hasError && !detection.hasValue) {
    return <SurfaceUnknownNotice error={detection.error} />;
  }
  // Until detection has answered, the fallback decides.
  const surface = detection.value ?? fallback;
  if (surface === 'tv') return <TvShell>{children}</TvShell>;
  return <SearchShell surface={surface}>{children}</SearchShell>;
}
