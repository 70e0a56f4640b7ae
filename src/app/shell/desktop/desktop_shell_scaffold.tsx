import type { SearchShellProps } from '../search_shell_props.ts';

/** What surrounds the pages on a desktop. */
export function DesktopShellScaffold({ children }: SearchShellProps) {
  return children;
}
