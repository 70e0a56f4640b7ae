import { type JsonObject, optionalText, textMember } from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';

/** A device on which the account is, or was, open. */
export interface AccountDevice {
  readonly deviceId: string;
  readonly label?: string;
  readonly platform?: string;
  readonly surface?: string;
  readonly lastSeenAt: Date;
  readonly online: boolean;
}

/** None for a device without an id or without the time it was last seen. */
export function parseAccountDevice(json: JsonObject): AccountDevice | undefined {
  const { device_id: deviceId } = json;
  if (typeof deviceId !== 'string' || deviceId === '') return undefined;
  const lastSeenAt = parseIsoTime(textMember(json, 'last_seen_at', ''));
  if (!lastSeenAt) return undefined;
  // Not kept, but one of another kind spoils the answer like the texts below.
  optionalText(json, 'first_seen_at');
  return {
    deviceId,
    label: optionalText(json, 'label'),
    platform: optionalText(json, 'platform'),
    surface: optionalText(json, 'surface'),
    lastSeenAt,
    online: json.online === true,
  };
}
