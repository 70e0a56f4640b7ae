import type { Reader } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { timerProvider } from '../environment/timer.ts';
import { appNotificationsProvider } from './app_notification_queue.ts';

export const QUIT_NOTICE = 'quit';

/** By then a window of ours is gone. */
const STILL_THERE_MS = 1000;

/** Closes the app's window. A page in a browser's tab can't be closed from here: people are told to. */
export async function quitApp(providers: Reader): Promise<void> {
  await providers.read(hostProvider).window.close();
  providers.read(timerProvider)(STILL_THERE_MS, () =>
    providers.read(appNotificationsProvider.notifier).show({
      id: QUIT_NOTICE,
      kind: 'info',
      titleBuilder: ({ shell }) => shell.closePage,
    }),
  );
}
