import { onTestFinished } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { AppCore } from './app_core.ts';

interface AccountWorld {
  readonly backend: BackendPartner;
  readonly dataFolder: string;
  /** To be stopped at the end, or before the next start on its folder. */
  readonly app: AppCore;
}

/** Anna's device, which knows her account, and a backend for the running test. */
export async function startAccountWorld(): Promise<AccountWorld> {
  const backend = startBackend(await StandInServer.start());
  onTestFinished(() => backend.server.close());
  const dataFolder = await temporaryFolder();
  const app = await AppCore.startSignedIn({ dataFolder, backend });
  await app.providers.read(accountBootstrapProvider.future);
  return { backend, dataFolder, app };
}
