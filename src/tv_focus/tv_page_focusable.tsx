import { TvFocusable } from './tv_focusable.tsx';
import type { TvFocusableProps } from './tv_focusable.tsx';

type TvPageFocusableProps = Pick<
  TvFocusableProps,
  'children' | 'onSelect' | 'focusNode' | 'autofocus' | 'priority' | 'borderRadius' | 'label'
>;

/** An element where the focus likes to enter a page. */
export function TvPageFocusable(props: TvPageFocusableProps) {
  return <TvFocusable {...props} region="tv-page" isEntryPoint />;
}
