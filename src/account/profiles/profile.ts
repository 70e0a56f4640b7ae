import {
  isJsonObject,
  type JsonObject,
  optionalText,
  textMember,
} from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';

/** One of the people who share an account. */
export interface Profile {
  readonly id: string;
  readonly name: string;
  /** Names a picture of the avatar set. */
  readonly avatarKey: string;
  /** Opens with its PIN only. */
  readonly isProtected: boolean;
  readonly isDefault: boolean;
  readonly lastSelectedAt?: Date;
}

export function readProfile(json: JsonObject): Profile {
  return {
    id: textMember(json, 'id', ''),
    name: textMember(json, 'name', ''),
    avatarKey: textMember(json, 'avatar_key', 'profile_red'),
    isProtected: json.is_protected === true,
    isDefault: json.is_default === true,
    lastSelectedAt: parseIsoTime(optionalText(json, 'last_selected_at') ?? ''),
  };
}

/** For what travels with a navigation. */
export function isProfile(value: unknown): value is Profile {
  return (
    isJsonObject(value) &&
    [value.id, value.name, value.avatarKey].every((text) => typeof text === 'string') &&
    typeof value.isProtected === 'boolean'
  );
}
