import { provider } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';

/** Finds the folder of the app's own files: databases lie there. */
export const applicationSupportPathProvider = provider((ref) => {
  const { files } = ref.watch(hostProvider);
  return async (): Promise<string> => (await files.folders()).support;
});
