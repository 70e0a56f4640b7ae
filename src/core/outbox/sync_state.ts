/*
 * Defines three states as one enumeration, and a type of its values.
 */
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const SyncState = enumeration('SyncState', ['synced', 'pendingUpsert', 'pendingDelete']);
export type SyncState = ValueOf<typeof SyncState>;
