import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { DeviceKind } from '../src/platform/host/device.ts';
import type { HostFolders } from '../src/platform/host/files.ts';
import type { Host } from '../src/platform/host/host.ts';
import { createChannels } from './channels/channels.ts';
import { createDatabases } from './databases/databases.ts';
import { createDevice } from './device/device.ts';
import { serveDeviceChannel } from './device/device_channel.ts';
import { createFiles } from './files/files.ts';
import { keepPrivate } from './files/keep_private.ts';
import { HostEventHub } from './host_event_hub.ts';
import { createHttp } from './http/http.ts';
import { withFilmPicturesFrom } from './images/film_pictures.ts';
import { createImages } from './images/images.ts';
import { createJobs } from './jobs/jobs.ts';
import { createMedia } from './media/media.ts';
import { createPreferences } from './preferences/preferences.ts';
import { createSecrets } from './secrets/secrets.ts';
import type { PageAccess } from './server/page_access.ts';
import type { Running } from './service.ts';
import { createUpdates } from './updates/updates.ts';
import type { BrowserWindow } from './window/browser_window.ts';
import { createWindow } from './window/window.ts';

export interface HostOptions {
  readonly dataFolder: string;
  readonly surface?: DeviceKind;
  /** Where the app finds its backend, when the start command says so. */
  readonly backend?: string;
  /** Where to fetch the pictures of films and series, when the start command says so. */
  readonly images?: string;
  /** Guards the ports of images and films; without a page nobody may use them. */
  readonly access?: PageAccess;
  /** Who signs updates; the build says it when this is left out. */
  readonly updateKeys?: string;
  /** The window to control; it may open later, or never. */
  readonly browser?: BrowserWindow;
}

export type RunningHost = Running<Host> & {
  /** Tells the app that it is about to end, while it can still save. */
  announceEnd(): void;
};

/** All services over one data folder: what the window reaches by its socket, and tests directly. */
export async function createHost(options: HostOptions): Promise<RunningHost> {
  const { dataFolder, surface = 'desktop', backend, images, access, updateKeys, browser } = options;
  const folders: HostFolders = {
    support: join(dataFolder, 'support'),
    temporary: join(dataFolder, 'temporary'),
  };
  for (const folder of [folders.support, folders.temporary]) {
    await mkdir(folder, { recursive: true });
    keepPrivate(folder, 'folder');
  }

  const events = new HostEventHub();
  const media = await createMedia(events, access, folders.temporary);
  const http = await createHttp(media);
  const services = {
    files: await createFiles(folders, dataFolder),
    preferences: await createPreferences(dataFolder),
    secrets: await createSecrets(dataFolder),
    databases: await createDatabases(folders),
    http,
    images: await createImages(
      join(folders.temporary, 'orvyImages'),
      withFilmPicturesFrom(images, http),
      access,
    ),
    channels: await createChannels(events),
    device: await createDevice(events, { kind: surface, backend, browser }),
    media,
  };
  serveDeviceChannel(services.channels, surface);
  const host = {
    ...services,
    window: createWindow(events, browser),
    updates: createUpdates(join(folders.temporary, 'updates'), http, updateKeys),
    listen: events.listen.bind(events),
  };
  const jobs = await createJobs(host);

  return {
    ...host,
    jobs,
    announceEnd: () => events.emit('lifecycle', 'detached'),
    async close() {
      await jobs.close();
      await Promise.all(Object.values(services).map((service) => service.close()));
    },
  };
}
