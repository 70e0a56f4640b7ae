import type { SignedManifest } from '../platform/host/updates.ts';
import type { AppUpdateApi } from './app_update_api.ts';
import { AppUpdateException } from './app_update_exception.ts';
import {
  type AppUpdateAvailability,
  type AppUpdateManifest,
  readAppUpdateManifest,
} from './app_update_manifest.ts';
import { AppUpdatePolicy } from './app_update_policy.ts';
import type { AppUpdateStateStore } from './app_update_state_store.ts';
import type { InstallContext } from './install_context.ts';

export interface AppUpdateCheckResult {
  readonly availability: AppUpdateAvailability;
  /** Of the update, if there is one. */
  readonly manifest?: AppUpdateManifest;
}

/** Asks the backend for a newer version, and believes only what the maker signed for this app. */
export class AppUpdateService {
  constructor(
    private readonly api: AppUpdateApi,
    private readonly store: AppUpdateStateStore,
    private readonly loadContext: () => Promise<InstallContext>,
    private readonly isSigned: (manifest: SignedManifest) => Promise<boolean>,
  ) {}

  /** Fails when no answer came, or none that counts. */
  async check(): Promise<AppUpdateCheckResult> {
    const here = await this.loadContext();
    const signed = await this.api.check(here);
    if (!(await this.isSigned(signed))) {
      throw new AppUpdateException('NOT_SIGNED', 'The maker did not sign the answer');
    }
    const manifest = readAppUpdateManifest(signed);
    AppUpdatePolicy.check(manifest, here, await this.store.newestBuild());
    const result: AppUpdateCheckResult = AppUpdatePolicy.isUpdate(manifest, here)
      ? { availability: manifest.availability, manifest }
      : { availability: 'none' };
    await this.store.keepAnswer(manifest.build, result.availability === 'required');
    return result;
  }
}
