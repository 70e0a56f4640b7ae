import { useIsWideScreen } from '../../../platform/screen/use_is_wide_screen.ts';

/** How far a desktop's page keeps from its left and right edge. */
export function useDesktopSideInset(): number {
  const isWide = useIsWideScreen(1200);
  const isVeryWide = useIsWideScreen(1600);
  if (isVeryWide) return 64;
  return isWide ? 52 : 32;
}
