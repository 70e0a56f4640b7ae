import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import {
  type JsonObject,
  optionalObject,
  optionalText,
  textMember,
} from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';

/** What people switch on and off. */
export const SimklFeature = enumeration('SimklFeature', {
  scrobbling: 'scrobbling',
  historyImport: 'history_import',
  historyExport: 'history_export',
  playbackImport: 'playback_import',
  watchlist: 'watchlist',
});
export type SimklFeature = ValueOf<typeof SimklFeature>;

/** Which of them the backend carries out. */
export type SimklFeatures = Readonly<Record<SimklFeature | 'ratings', boolean>>;

/** The account's link with a Simkl account, which the backend holds. */
export interface SimklConnection {
  readonly userName: string;
  readonly features: SimklFeatures;
  readonly accountType?: string;
  /** Made by a sign-in that Simkl is retiring. */
  readonly isLegacy: boolean;
  /** Simkl no longer lets the backend in, so nothing is in step. */
  readonly needsReauth: boolean;
  readonly lastSyncAt?: Date;
}

/** None for any answer that doesn't clearly say that there is a link. */
export function readSimklConnection(json: JsonObject): SimklConnection | undefined {
  if (json.connected !== true) return undefined;
  return {
    userName: textMember(json, 'user_name', ''),
    features: readSimklFeatures(optionalObject(json, 'features')),
    accountType: optionalText(json, 'account_type'),
    isLegacy: json.is_legacy === true,
    needsReauth: json.needs_reauth === true,
    lastSyncAt: parseIsoTime(textMember(json, 'last_sync_at', '')),
  };
}

function readSimklFeatures(json: JsonObject): SimklFeatures {
  const isOn = (feature: SimklFeature) => json[SimklFeature.textOf(feature)] === true;
  return {
    scrobbling: isOn('scrobbling'),
    historyImport: isOn('historyImport'),
    historyExport: isOn('historyExport'),
    playbackImport: isOn('playbackImport'),
    watchlist: isOn('watchlist'),
    ratings: json.ratings === true,
  };
}
