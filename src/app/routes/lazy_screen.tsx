import { type ComponentType, useEffect, useState } from 'react';
import { DarkCover } from '../../orvy_design/motion/dark_cover.tsx';

const loads: (() => Promise<unknown>)[] = [];

/**
 * A screen that the start doesn't wait for. It is loaded when it is first shown, or before by
 * `loadScreensWhenIdle`. React's own `lazy` would keep a loaded one dark for another 300 ms.
 */
export function lazyScreen<Props extends object>(
  name: string,
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  let Loaded: ComponentType<Props> | undefined;
  const loadOnce = async (): Promise<void> => {
    Loaded ??= await load();
  };
  loads.push(loadOnce);

  const Screen = (props: Props) => {
    const [wasLoaded] = useState(Loaded !== undefined);
    const isLoaded = useLoading(wasLoaded, loadOnce);
    if (!Loaded || !isLoaded) return null;
    return (
      <>
        <Loaded {...props} />
        {!wasLoaded && <DarkCover />}
      </>
    );
  };
  Screen.displayName = name;
  return Screen;
}

/** Loads all screens one by one while there is nothing else to do, and not before what goes first has ended. */
export function loadScreensWhenIdle(goesFirst?: Promise<void>): () => void {
  let isWanted = true;
  void (async () => {
    await goesFirst;
    for (const load of loads) {
      await new Promise((resolve) => requestIdleCallback(resolve));
      if (!isWanted) return;
      // Whoever shows the screen tries again, and hears why it fails.
      await load().catch(() => undefined);
    }
  })();
  return () => {
    isWanted = false;
  };
}

function useLoading(wasLoaded: boolean, load: () => Promise<void>): boolean {
  const [state, setState] = useState<{ isLoaded: boolean; error?: unknown }>({
    isLoaded: wasLoaded,
  });
  useEffect(() => {
    if (wasLoaded) return;
    load().then(
      () => setState({ isLoaded: true }),
      (error: unknown) => setState({ isLoaded: false, error }),
    );
  }, [wasLoaded, load]);
  if (state.error !== undefined) throw state.error;
  return state.isLoaded;
}
