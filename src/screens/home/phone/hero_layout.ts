import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useViewSize } from '../../../orvy_design/layout/use_view_size.ts';
import { isTabletSize, type LayoutSize, viewSize } from '../../../orvy_design/layout/view_size.ts';
import { useMobileShell } from '../../../orvy_design/shells/mobile_shell_scope.ts';

/** What is below must be in sight, or nobody scrolls there. */
const MAX_SHARE = 0.92;

/** How high the featured title is on a page of that size, on a device of that kind. */
export function heroHeight({ width, height }: LayoutSize, isTablet: boolean): number {
  const wanted =
    isTablet && height < width ? clamp(0.56 * height, 320, 600) : clamp(1.32 * width, 420, 600);
  return Math.min(wanted, MAX_SHARE * height);
}

/** The size of the featured title in this window. */
export function useHeroSize(): LayoutSize {
  const view = useViewSize(viewSize);
  const { topInset = 0, bottomInset = 0 } = useMobileShell() ?? {};
  const { width } = view;
  const free = { width, height: view.height - topInset - bottomInset };
  return { width, height: heroHeight(free, isTabletSize(view)) };
}

export function useIsTablet(): boolean {
  return isTabletSize(useViewSize(viewSize));
}

interface HeroPicture {
  readonly url: string | undefined;
  /** An upright one can fly to the title's page, which shows it as well. */
  readonly isPoster: boolean;
}

/** The picture that fills a box of that size best. */
export function heroPictureOf(
  { posterUrl, backdropUrl }: Pick<TmdbListItem, 'posterUrl' | 'backdropUrl'>,
  { width, height }: LayoutSize,
): HeroPicture {
  const isPoster = posterUrl !== undefined && (width < height || backdropUrl === undefined);
  return { url: isPoster ? posterUrl : backdropUrl, isPoster };
}

function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max);
}
