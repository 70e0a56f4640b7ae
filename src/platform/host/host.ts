import type { HostChannels } from './channels.ts';
import type { HostDatabases } from './databases.ts';
import type { HostDevice } from './device.ts';
import type { HostEvents } from './events.ts';
import type { HostFiles } from './files.ts';
import type { HostHttp } from './http.ts';
import type { HostImages } from './images.ts';
import type { HostJobs } from './jobs.ts';
import type { HostMedia } from './media.ts';
import type { HostPreferences } from './preferences.ts';
import type { HostSecrets } from './secrets.ts';
import type { HostUpdates } from './updates.ts';
import type { HostWindow } from './window.ts';

/**
 * The machine as the app sees it. Arguments and results are plain data; besides that a call may take
 * an `AbortSignal` or a callback that ends with the call, and may answer with a byte stream.
 */
export interface Host {
  readonly files: HostFiles;
  readonly preferences: HostPreferences;
  readonly secrets: HostSecrets;
  readonly databases: HostDatabases;
  readonly http: HostHttp;
  readonly images: HostImages;
  readonly jobs: HostJobs;
  readonly channels: HostChannels;
  readonly device: HostDevice;
  readonly window: HostWindow;
  readonly media: HostMedia;
  readonly updates: HostUpdates;

  /** Hears an event from now on; the answer ends it, and ending twice is harmless. */
  listen<Name extends keyof HostEvents>(
    name: Name,
    listener: (value: HostEvents[Name]) => void,
  ): () => void;
}
