import {
  createContext,
  useCallback,
  useContext,
  useRef,
  useSyncExternalStore,
  type ReactNode,
} from 'react';
import type { ProviderContainer } from './container.ts';
import type { Provider } from './provider.ts';
import { sameValue } from './same_value.ts';

const ContainerContext = createContext<ProviderContainer | undefined>(undefined);

export function ProviderScope(props: { container: ProviderContainer; children: ReactNode }) {
  return <ContainerContext value={props.container}>{props.children}</ContainerContext>;
}

/** For commands: `providers.read(…)` in a callback. What is shown comes from `useProvider`. */
export function useProviders(): ProviderContainer {
  const container = useContext(ContainerContext);
  if (!container) throw new Error('A view that uses providers needs a ProviderScope around it.');
  return container;
}

/** The value of a provider, or a part of it; the view redraws when it changed, and only then. */
export function useProvider<T>(provider: Provider<T>): T;
export function useProvider<T, Part>(provider: Provider<T>, select: (value: T) => Part): Part;
export function useProvider<T, Part>(provider: Provider<T>, select?: (value: T) => Part): T | Part {
  const container = useProviders();
  const node = container.node(provider);
  const seen = useRef<T | Part>(undefined);

  const subscribe = useCallback(
    (redraw: () => void) => container.listen(node.provider, redraw),
    [container, node],
  );
  return useSyncExternalStore(subscribe, () => {
    // Where the first drawing takes long, the provider may have ended and begun anew since.
    const present = container.node(provider);
    const value = present.read();
    present.holdForView();
    const next = select ? select(value) : value;
    // An equal part keeps its identity, or React would redraw for ever.
    if (!select || !sameValue(seen.current, next)) seen.current = next;
    return seen.current as T | Part;
  });
}
