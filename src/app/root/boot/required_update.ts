import { provider } from '../../../platform/providers/providers.ts';
import { appUpdateControllerProvider } from '../../../updates/app_update_controller.ts';
import { isPlayingProvider } from '../is_playing.ts';

/** The update that leaves no choice. It waits until nothing plays, or it would take a film away. */
export const requiredUpdateProvider = provider((ref) => {
  const result = ref.watch(appUpdateControllerProvider, ({ value }) => value?.checkResult);
  const isPressing = result?.availability === 'required' && !ref.watch(isPlayingProvider);
  return isPressing ? result : undefined;
});
