import { useFocusTarget } from '../../tv_focus/scope/use_focus_target.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';

/** On a TV, plain buttons are among the elements of a page that the arrows lead to. */
export function useButtonFocus() {
  const target = useFocusTarget({ region: 'tv-page' });
  return useIsTvLayout() ? target : undefined;
}
