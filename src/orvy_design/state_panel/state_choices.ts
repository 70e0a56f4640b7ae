/*
 * Two closed sets of choices, each a list at run time and a type of the same name derived from it.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

export const OrvyStateTone = enumeration('OrvyStateTone', [
  'neutral',
  'invite',
  'warning',
  'error',
]);
export type OrvyStateTone = ValueOf<typeof OrvyStateTone>;

export const OrvyStateDensity = enumeration('OrvyStateDensity', [
  'page',
  'sliver',
  'section',
  'compact',
  'banner',
  'overlay',
]);
export type OrvyStateDensity = ValueOf<typeof OrvyStateDensity>;
