import { CounterNotifier } from '../../platform/providers/counter_notifier.ts';
import { notifierProvider } from '../../platform/providers/providers.ts';

/** Raised after each change of the stored live channels. */
export const liveCatalogRevisionProvider = notifierProvider(CounterNotifier);
