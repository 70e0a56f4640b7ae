import { enumeration, type ValueOf } from '../../app/enumerations/enumeration.ts';

export const SourceIndexState = enumeration('SourceIndexState', [
  'idle',
  'syncing',
  'ready',
  'empty',
  'stale',
  'error',
]);
export type SourceIndexState = ValueOf<typeof SourceIndexState>;
