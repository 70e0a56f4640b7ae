/*
 * Names four kinds of media, as a value and as a type.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

export const MediaKind = enumeration('MediaKind', ['movie', 'series', 'episode', 'live']);
export type MediaKind = ValueOf<typeof MediaKind>;
