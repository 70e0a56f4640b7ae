import { useProvider } from '../../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';

/** Whether there is any source to play from. */
export function useHasSources(): boolean {
  return useProvider(sourcesNotifierProvider, ({ value = [] }) =>
    value.some(({ isActive }) => isActive),
  );
}
