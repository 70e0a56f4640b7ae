import { IdSetNotifier } from '../../platform/providers/id_set_notifier.ts';
import { notifierProvider } from '../../platform/providers/providers.ts';

/** The ids of the sources whose indexing is queued or running. */
export const pendingSyncsProvider = notifierProvider(IdSetNotifier);
