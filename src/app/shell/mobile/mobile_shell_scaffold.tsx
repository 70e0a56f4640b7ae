import type { SearchShellProps } from '../search_shell_props.ts';

/** What surrounds the pages on a phone. */
export function MobileShellScaffold({ children }: SearchShellProps) {
  return children;
}
