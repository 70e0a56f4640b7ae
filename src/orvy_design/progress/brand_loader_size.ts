/*
 * Lists the loader sizes once, for use both as values to loop over and as a type.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

export const BrandLoaderSize = enumeration('BrandLoaderSize', ['xs', 'sm', 'md', 'lg', 'xl']);
export type BrandLoaderSize = ValueOf<typeof BrandLoaderSize>;
