import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

/** What is read of a source apart, where it can be. */
export const IndexedList = enumeration('IndexedList', ['movies', 'series', 'liveChannels']);
export type IndexedList = ValueOf<typeof IndexedList>;
