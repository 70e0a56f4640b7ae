import { type ComponentType, lazy, Suspense } from 'react';

/** A screen that is loaded when it is first shown, so that the start doesn't wait for all of them. */
export function lazyScreen<Props extends object>(
  name: string,
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  const Loaded = lazy(async () => ({ default: await load() }));
  const Screen = (props: Props) => (
    <Suspense>
      <Loaded {...props} />
    </Suspense>
  );
  Screen.displayName = name;
  return Screen;
}
