import { useProvider } from '../../platform/providers/react.tsx';
import { hasBackendProvider } from './backend_url.ts';

/** Until it is known, there is thought to be one. */
export function useHasBackend(): boolean {
  return useProvider(hasBackendProvider, ({ value }) => value !== false);
}
