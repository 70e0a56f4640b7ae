import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

/** Who decodes the picture; auto leaves it to the engine. */
export const ForceDecoder = enumeration('ForceDecoder', ['auto', 'hardware', 'software']);
export type ForceDecoder = ValueOf<typeof ForceDecoder>;
