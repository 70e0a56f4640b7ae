/*
 * Sets up several devices of one account for journeys that span them. The world comes first, since
 * its backend holds the account that the devices sign in to. A device is then a data folder
 * prepared by a headless core, with the app opened on it.
 */
import { onTestFinished } from 'vitest';
import { temporaryFolder } from '../../../../test/temporary_folder.ts';
import type { BackendPartner } from '../../../../test/world/backend/backend.ts';
import { startWorld, type World } from '../../../../test/world/world.ts';
import { accountBootstrapProvider } from '../../../account/auth/account_bootstrap.ts';
import { rememberedProfileProvider } from '../../../account/profiles/remembered_profile.ts';
import { AppCore } from '../../../account/testing/app_core.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { openApp } from './open_app.ts';
import type { RunningApp } from './running_app.ts';

const HOUR_MS = 3_600_000;

/** The partners, with the panel in Anna's account: added long enough ago that every device reads it at once. */
export async function startHousehold(panelPassword = 'lamp'): Promise<World> {
  const world = await startWorld();
  onTestFinished(() => world.close());
  const { backend, xtream } = world;
  // Has to come before the record below, which copies the config: otherwise the account would hold
  // another password than the panel.
  xtream.config.password = panelPassword;
  backend.account.records.put('', {
    kind: 'source',
    identity: { source_id: 'panel' },
    updatedAt: new Date(Date.now() - HOUR_MS).toISOString(),
    data: {
      name: 'Evening panel',
      source_type: 'xtream',
      config_values: { ...xtream.config },
      is_active: true,
      enforce_single_device_playback: true,
      sort_order: 0,
    },
  });
  return world;
}

/** The data folder of a device that opens Anna's account with her own profile by itself. */
export async function annasFolder(backend: BackendPartner): Promise<string> {
  const dataFolder = await temporaryFolder();
  const core = await AppCore.startSignedIn({ dataFolder, backend });
  await core.providers.read(accountBootstrapProvider.future);
  await core.providers
    .read(rememberedProfileProvider.notifier)
    .setRemembered({ profileId: 'anna' });
  // The core stops before the folder is handed on, so that it and the app do not work in it at
  // once.
  await core.stop();
  return dataFolder;
}

/**
 * Without a folder each call makes a new one, so two calls give two devices. A caller passes a
 * folder when the sign-in has to happen earlier than the start.
 */
export async function startDevice(
  { backend }: Pick<World, 'backend'>,
  surface: AppSurface,
  dataFolder?: string,
): Promise<RunningApp> {
  const folder = dataFolder ?? (await annasFolder(backend));
  return openApp({ dataFolder: folder, surface, backend: backend.url });
}
