/*
 * Fixes the locale codes, fr and en, as value and type.
 */
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const OrvyLocale = enumeration('OrvyLocale', ['fr', 'en']);
export type OrvyLocale = ValueOf<typeof OrvyLocale>;
