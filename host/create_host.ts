import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { DeviceKind } from '../src/platform/host/device.ts';
import type { Host } from '../src/platform/host/host.ts';
import { createChannels } from './channels/channels.ts';
import { createDatabases } from './databases/databases.ts';
import { createDevice } from './device/device.ts';
import { HostEventHub } from './events.ts';
import { createFiles } from './files/files.ts';
import { createHttp } from './http/http.ts';
import { createImages } from './images/images.ts';
import { createJobs } from './jobs/jobs.ts';
import { createMedia } from './media/media.ts';
import { createPreferences } from './preferences/preferences.ts';
import { createSecrets } from './secrets/secrets.ts';
import type { PageAccess } from './server/page_access.ts';
import type { HostFolders, Running } from './service.ts';
import { createWindow } from './window/window.ts';

export interface HostOptions {
  readonly dataFolder: string;
  readonly surface?: DeviceKind;
  /** Guards the ports of images and films; without a page nobody may use them. */
  readonly access?: PageAccess;
}

/** All services over one data folder: what the window reaches by its socket, and tests directly. */
export async function createHost(options: HostOptions): Promise<Running<Host>> {
  const { dataFolder, surface = 'desktop', access } = options;
  const folders: HostFolders = {
    support: join(dataFolder, 'support'),
    temporary: join(dataFolder, 'temporary'),
  };
  await mkdir(folders.support, { recursive: true });
  await mkdir(folders.temporary, { recursive: true });

  const events = new HostEventHub();
  const http = await createHttp();
  const services = {
    files: await createFiles(folders),
    preferences: await createPreferences(dataFolder),
    secrets: await createSecrets(dataFolder),
    databases: await createDatabases(),
    http,
    images: await createImages(join(folders.support, 'images'), http, access),
    channels: await createChannels(events),
    device: await createDevice(events, surface),
    window: await createWindow(events),
    media: await createMedia(events, access),
  };
  const host = { ...services, listen: events.listen.bind(events) };
  const jobs = await createJobs(host);

  return {
    ...host,
    jobs,
    async close() {
      await jobs.close();
      await Promise.all(Object.values(services).map((service) => service.close()));
    },
  };
}
