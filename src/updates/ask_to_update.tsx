import { uiLocaleProvider } from '../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../core/texts/orvy_l10n.ts';
import { askToConfirm } from '../orvy_design/dialogs/show_dialog.tsx';
import type { Layers } from '../platform/navigator/router.ts';
import { asyncProvider, type Reader } from '../platform/providers/providers.ts';
import { appUpdateControllerProvider } from './app_update_controller.ts';
import type { AppUpdateManifest } from './app_update_manifest.ts';
import { appUpdateStateStoreProvider } from './app_update_providers.ts';

/** An update that people may choose, and about which they were not asked yet. */
export const unaskedUpdateProvider = asyncProvider(async (ref) => {
  const result = ref.watch(appUpdateControllerProvider, ({ value }) => value?.checkResult);
  if (result?.availability !== 'optional' || !result.manifest) return undefined;
  const askedBuild = await ref.watch(appUpdateStateStoreProvider).askedBuild();
  return result.manifest.build > askedBuild ? result.manifest : undefined;
});

interface AskOptions {
  /** Whether the person came for it. Who is only interrupted must not agree by a stray key. */
  readonly isWanted: boolean;
}

/** Shows what is new, and begins with the update if people like. Nobody is asked twice about a build. */
export async function askToUpdate(
  providers: Reader,
  layers: Layers,
  manifest: AppUpdateManifest,
  { isWanted }: AskOptions,
): Promise<void> {
  const locale = providers.read(uiLocaleProvider);
  const { updates } = lookupOrvyL10n(locale);
  const wantsIt = await askToConfirm(layers, {
    title: updates.available(manifest.version),
    message: manifest.notes[locale],
    confirmLabel: updates.update,
    cancelLabel: updates.later,
    focusConfirm: isWanted,
  });
  await providers.read(appUpdateStateStoreProvider).keepAskedBuild(manifest.build);
  providers.invalidate(unaskedUpdateProvider);
  if (wantsIt) void providers.read(appUpdateControllerProvider.notifier).startUpdate();
}
