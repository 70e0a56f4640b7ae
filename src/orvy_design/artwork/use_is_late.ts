/*
 * Listens for a failed picture to become available, and does so only once it has failed.
 */
import { useEffect, useState } from 'react';
import { useProviders } from '../../platform/providers/react.tsx';
import { latePictureProvider } from './late_picture.ts';

/** Whether a picture that has failed is there after all. */
export function useIsLate(url: string, hasFailed: boolean): boolean {
  const providers = useProviders();
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    if (!hasFailed) return undefined;
    // Nothing sets the state back to false; `NetworkArtwork` keys its pictures by address, so
    // another address starts afresh.
    return providers.listen(latePictureProvider(url), ({ value }) => value && setIsLate(true));
  }, [providers, url, hasFailed]);
  return isLate;
}
