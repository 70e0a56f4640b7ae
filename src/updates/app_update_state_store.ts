import type { KeyValueStore } from '../core/storage/key_value_store.ts';

const NEWEST_BUILD = 'ota.newestBuild';
const REQUIRED = 'ota.required';
const ASKED_BUILD = 'ota.askedBuild';

/** What is remembered of updates, whoever is signed in. */
export class AppUpdateStateStore {
  constructor(private readonly preferences: KeyValueStore) {}

  /** The newest build of which a valid answer told. */
  async newestBuild(): Promise<number> {
    return (await this.preferences.readStoredInt(NEWEST_BUILD)) ?? 0;
  }

  /** Whether the last valid answer left no choice. */
  async wasRequired(): Promise<boolean> {
    return (await this.preferences.readStoredBool(REQUIRED)) ?? false;
  }

  async keepAnswer(build: number, isRequired: boolean): Promise<void> {
    if (build !== (await this.newestBuild())) {
      await this.preferences.writeStoredInt(NEWEST_BUILD, build);
    }
    if (isRequired !== (await this.wasRequired())) {
      await this.preferences.writeStoredBool(REQUIRED, isRequired);
    }
  }

  /** The newest build about which people were asked. */
  async askedBuild(): Promise<number> {
    return (await this.preferences.readStoredInt(ASKED_BUILD)) ?? 0;
  }

  keepAskedBuild(build: number): Promise<void> {
    return this.preferences.writeStoredInt(ASKED_BUILD, build);
  }
}
