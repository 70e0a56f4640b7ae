import { useState } from 'react';
import type { AsyncProvider } from './async_provider.ts';
import { useProvider } from './react.tsx';

/** What an asynchronous provider knows; while it loads, also after a change of the provider, what was known before. */
export function useLatestValue<T>(provider: AsyncProvider<T>): T | undefined {
  const { isLoading, hasValue, value } = useProvider(provider);
  const [latest, setLatest] = useState(value);
  const isNews = hasValue && !isLoading && value !== latest;
  if (isNews) setLatest(value);
  return isNews ? value : latest;
}
