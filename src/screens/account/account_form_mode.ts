/*
 * Holds the account form's two modes, as a value and a type.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

export const AccountFormMode = enumeration('AccountFormMode', ['login', 'register']);
export type AccountFormMode = ValueOf<typeof AccountFormMode>;
