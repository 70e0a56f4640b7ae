import type { ProviderGroup } from './provider.ts';

/** The build adds a call to each module with providers: their names in the code don't outlive it. */
export function nameProviders(
  providers: Readonly<Record<string, { readonly group: ProviderGroup }>>,
): void {
  for (const [name, { group }] of Object.entries(providers)) group.name ??= name;
}
