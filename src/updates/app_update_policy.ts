import { AppUpdateException } from './app_update_exception.ts';
import type { AppUpdateManifest, AppUpdateTransport } from './app_update_manifest.ts';
import type { InstallContext } from './install_context.ts';

/** The others belong to Android, or to apps that are packed for one system. */
const TRANSPORTS_HERE: readonly (AppUpdateTransport | undefined)[] = [
  'manualInstaller',
  'storeRedirect',
];

export const AppUpdatePolicy = {
  /** Throws unless a signed manifest is meant for this app and is no older than what was known. */
  check(manifest: AppUpdateManifest, here: InstallContext, newestBuild: number): void {
    const { platform, distribution, channel, build } = manifest;
    if (
      platform !== here.platform ||
      distribution !== here.distribution ||
      channel !== here.channel
    ) {
      throw new AppUpdateException(
        'FOR_ANOTHER_APP',
        `It is for ${platform} ${distribution} ${channel}`,
      );
    }
    // Whoever kept an old answer could lead people back to a version with known holes.
    if (!Number.isSafeInteger(build) || build < newestBuild) {
      throw new AppUpdateException(
        'OLDER_THAN_KNOWN',
        `Build ${build} is older than ${newestBuild}`,
      );
    }
  },

  isUpdate({ availability, build, transport }: AppUpdateManifest, here: InstallContext): boolean {
    return availability !== 'none' && build > here.build && TRANSPORTS_HERE.includes(transport);
  },
};
