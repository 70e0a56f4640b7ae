import { asyncProvider } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';

/** For builds that name no backend: this address never answers, so Orvy runs as without a network. */
const NO_BACKEND = 'https://backend.invalid';

/** Where the backend is, without a slash at the end: the start command says it, or else the build. */
export const backendUrlProvider = asyncProvider(async (ref) => {
  const built = import.meta.env.VITE_BACKEND_URL as string | undefined;
  return (await ref.watch(hostProvider).device.backend()) ?? (built || NO_BACKEND);
});
