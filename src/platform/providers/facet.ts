import { BasicProvider, type Provider, type ProviderGroup } from './provider.ts';
import type { Ref } from './ref.ts';

const groups = new WeakMap<ProviderGroup, Map<string, ProviderGroup>>();

/** Another view of a provider: `name` tells which, and each member of a family has its own. */
export function facetOf<T>(
  source: Provider<never>,
  name: string,
  build: (ref: Ref) => T,
): BasicProvider<T> {
  const facets = groups.get(source.group) ?? new Map<string, ProviderGroup>();
  groups.set(source.group, facets);
  const group = facets.get(name) ?? {
    name: source.group.name && `${source.group.name}.${name}`,
  };
  facets.set(name, group);

  const facet = new BasicProvider<T>((run) => run.set(build(run.ref)), {
    auto: source.options.auto,
  });
  facet.group = group;
  facet.key = source.key;
  return facet;
}
