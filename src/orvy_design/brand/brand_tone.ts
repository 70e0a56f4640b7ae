/*
 * Names the tones the brand's artwork can be asked for, as a value and as the type derived from
 * it.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

export const BrandTone = enumeration('BrandTone', ['color', 'mono', 'light', 'dark', 'low']);
export type BrandTone = ValueOf<typeof BrandTone>;
