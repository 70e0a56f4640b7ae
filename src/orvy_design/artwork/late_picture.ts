import { hostProvider } from '../../core/environment/host_provider.ts';
import { Retries } from '../../core/environment/retries.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { isConnectionError } from '../../core/reporting/network_failure.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { Address } from '../../platform/address/address.ts';
import type { HostImages } from '../../platform/host/images.ts';
import { family, provider, type Ref, streamProvider } from '../../platform/providers/providers.ts';
import { imageRequestHeaders } from './tmdb_image_url.ts';

/** Many servers of pictures are gone for good. */
const LONGEST_PAUSE_MS = 60 * 60_000;

/** One picture at a time: those of a silent server would keep all others waiting. */
const serverTurnsProvider = family((_host: string) => provider(() => createWorkQueue()));

/** Whether the host has got a picture after all that could not be loaded. One that is refused stays away. */
export const latePictureProvider = family((url: string) => {
  const retries = new Retries(LONGEST_PAUSE_MS);
  return streamProvider<boolean>(
    async (ref, emit, last) => {
      // At first it has only just failed.
      const isThere = last === undefined ? undefined : await loadInTurn(ref, url);
      emit(isThere ?? false);
      if (isThere === undefined) retries.planNext(ref);
    },
    { auto: true },
  );
});

function loadInTurn(ref: Ref, url: string): Promise<boolean | undefined> {
  const runInTurn = ref.read(serverTurnsProvider(Address.parse(url)?.host ?? ''));
  let isWanted = true;
  ref.onCancel(() => {
    isWanted = false;
  });
  return runInTurn(async () => (isWanted ? load(ref.read(hostProvider).images, url) : undefined));
}

/** Nobody knows while its server is silent. */
async function load(images: HostImages, url: string): Promise<boolean | undefined> {
  try {
    await images.prefetch({ url, headers: imageRequestHeaders(url) });
    return true;
  } catch (error) {
    return isTimeout(error) || isConnectionError(error) ? undefined : false;
  }
}
