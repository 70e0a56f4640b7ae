import { hostProvider } from '../../core/environment/host_provider.ts';
import { asyncProvider } from '../../platform/providers/providers.ts';

/** Where the host serves the pictures that it keeps. */
export const imageOriginProvider = asyncProvider((ref) => ref.watch(hostProvider).images.origin());
