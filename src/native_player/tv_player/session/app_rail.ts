/*
 * Reads the app's navigation rail from the launch payload into typed destinations and an optional
 * profile, so that the player can show the way back into the app's pages.
 */
import {
  flagMember,
  isJsonObject,
  type JsonObject,
  objectsMember,
  optionalText,
  requiredText,
} from '../../../platform/json/json_object.ts';

interface RailDestination {
  readonly id: string;
  readonly label: string;
  readonly path: string;
  /**
   * Taken from the member 'selected'; a destination without it counts as not selected.
   */
  readonly isSelected: boolean;
}

interface RailProfile {
  /**
   * Read from the member 'label'.
   */
  readonly name?: string;
  /** A file of this device. */
  readonly avatarPath?: string;
  readonly path: string;
}

/** Where a channel's viewer can go in the app. */
export interface AppRail {
  readonly destinations: readonly RailDestination[];
  readonly profile?: RailProfile;
}

export function readAppRail(json: JsonObject): AppRail {
  // Left unchecked here: a profile that is no object becomes undefined and the destinations are
  // still read. One that is an object needs its path.
  const { profile } = json;
  return {
    destinations: objectsMember(json, 'destinations').map((destination) => ({
      id: requiredText(destination, 'id'),
      label: requiredText(destination, 'label'),
      path: requiredText(destination, 'path'),
      isSelected: flagMember(destination, 'selected', false),
    })),
    profile: isJsonObject(profile)
      ? {
          name: optionalText(profile, 'label'),
          avatarPath: optionalText(profile, 'avatarPngPath'),
          path: requiredText(profile, 'path'),
        }
      : undefined,
  };
}
