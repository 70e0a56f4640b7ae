import { asyncProvider } from '../../platform/providers/providers.ts';
import { buildSettings } from '../environment/build_settings.ts';
import { hostProvider } from '../environment/host_provider.ts';

/** For builds that name no backend: this address never answers, so Orvy runs as without a network. */
const NO_BACKEND = 'https://backend.invalid';

/** Where the backend is, without a slash at the end: the start command says it, or else the build. */
export const backendUrlProvider = asyncProvider(async (ref) => {
  const named = await ref.watch(hostProvider).device.backend();
  return named ?? (buildSettings.backend || NO_BACKEND);
});

/** Whether there is one at all: that it can't be reached now is something else. */
export const hasBackendProvider = asyncProvider(
  async (ref) => (await ref.watch(backendUrlProvider.future)) !== NO_BACKEND,
);
