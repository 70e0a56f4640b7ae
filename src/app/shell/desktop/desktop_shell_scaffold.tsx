/*
 * Lays the header and the pages over the brand's backdrop and links them by a shared scroll
 * offset. The header gets it as a prop, the pages through DesktopShellScope.
 */
import { useMotionValue } from 'motion/react';
import { useMemo } from 'react';
import { BrandBackdrop } from '../../../orvy_design/backdrop/brand_backdrop.tsx';
import { DesktopShellScope } from '../../../orvy_design/shells/desktop_shell_scope.ts';
import type { SearchShellProps } from '../search_shell_props.ts';
import { DesktopHeader } from './desktop_header.tsx';

const HEADER_HEIGHT = 68;

/** What surrounds the pages on a desktop: a header, unless a page has the screen to itself. */
export function DesktopShellScaffold({ isBare, children, ...header }: SearchShellProps) {
  const scrollOffset = useMotionValue(0);
  // Memoised so that the scope's readers don't re-render with each render of the shell. Scrolling
  // changes the motion value, not this object.
  const shell = useMemo(
    () => ({ headerHeight: isBare ? 0 : HEADER_HEIGHT, scrollOffset }),
    [isBare, scrollOffset],
  );
  return (
    <BrandBackdrop>
      {!isBare && <DesktopHeader {...header} scrollOffset={scrollOffset} />}
      <DesktopShellScope value={shell}>{children}</DesktopShellScope>
    </BrandBackdrop>
  );
}
