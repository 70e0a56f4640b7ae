/*
 * Gives the three surfaces both as a value and a type.
 */
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const AppSurface = enumeration('AppSurface', ['mobile', 'desktop', 'tv']);
export type AppSurface = ValueOf<typeof AppSurface>;
