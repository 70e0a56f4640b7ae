import type { AccountUser } from '../../core/session/account_session.ts';
import { type JsonObject, textMember } from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';

/** Reads a user as the backend sends it, and as the device keeps it. */
export function readAccountUser(json: JsonObject): AccountUser {
  return {
    id: textMember(json, 'id', ''),
    email: textMember(json, 'email', ''),
    emailVerified: json.email_verified === true,
    createdAt: parseIsoTime(textMember(json, 'created_at', '')) ?? new Date(0),
  };
}
