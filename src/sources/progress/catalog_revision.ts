import { CounterNotifier } from '../../platform/providers/counter_notifier.ts';
import { notifierProvider } from '../../platform/providers/providers.ts';

/** Raised after each change of the indexed titles. */
export const catalogRevisionProvider = notifierProvider(CounterNotifier);
