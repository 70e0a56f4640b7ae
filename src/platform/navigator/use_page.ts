import { createContext, useContext, useSyncExternalStore } from 'react';
import { isRunning, restingAnimation } from '../animation/animation.ts';
import type { ReadableAnimation } from '../animation/animation.ts';
import { useAnimationStatus } from '../animation/use_animation.ts';
import type { MountedPage } from './mounted_page.ts';
import type { RouterState } from './route.ts';
import type { Router } from './router.ts';

export const PageContext = createContext<MountedPage | undefined>(undefined);

const alwaysShown = restingAnimation('completed');

/** The page or layer around the view; none outside of a navigator. */
export function usePage(): MountedPage | undefined {
  return useContext(PageContext);
}

export function useRouter(): Router {
  return usePageAround().router;
}

/** How the page around the view was reached. */
export function useRouterState(): RouterState {
  const page = usePageAround();
  return useSyncExternalStore(page.router.subscribe, () => page.state);
}

export function usePageAnimation(): ReadableAnimation {
  return usePage()?.animation ?? alwaysShown;
}

/** Whether the page is still coming in or already going. */
export function useIsPageInTransition(): boolean {
  const animation = usePageAnimation();
  useAnimationStatus(animation);
  return isRunning(animation);
}

/** Whether nothing lies over the page. */
export function useIsTopPage(): boolean {
  const page = usePage();
  return useSyncExternalStore(page?.router.subscribe ?? neverChanges, () => page?.isTop ?? true);
}

function usePageAround(): MountedPage {
  const page = usePage();
  if (!page) throw new Error('This view must lie inside a NavigatorView');
  return page;
}

function neverChanges(): () => void {
  return () => {};
}
