/*
 * Names the states that the index of a source and that of its episodes share.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

export const SourceIndexState = enumeration('SourceIndexState', [
  'idle',
  'syncing',
  'ready',
  'empty',
  'stale',
  'error',
]);
export type SourceIndexState = ValueOf<typeof SourceIndexState>;
