import type { JsonValue } from './json_text.ts';

interface NativeRailDestination {
  readonly id: string;
  readonly label: string;
  /** Where it leads in the app. */
  readonly path: string;
  readonly selected: boolean;
  readonly iconCodePoint: number;
}

export interface NativeRailProfile {
  readonly label?: string;
  /** A picture file of this device. */
  readonly avatarPngPath?: string;
  readonly path: string;
}

/** The app's side rail, for a native player that shows it over a channel. */
export interface NativeAppRailSpec {
  /** How it looks. */
  readonly spec: Readonly<Record<string, JsonValue>>;
  readonly destinations: readonly NativeRailDestination[];
  readonly profile?: NativeRailProfile;
}

export const NativeAppRailSpec = {
  toJson: ({ spec, destinations, profile }: NativeAppRailSpec) =>
    ({
      spec,
      destinations: destinations.map(({ id, label, path, selected, iconCodePoint }) => ({
        id,
        label,
        path,
        selected,
        iconCodePoint,
      })),
      profile: profile && {
        label: profile.label ?? null,
        avatarPngPath: profile.avatarPngPath ?? null,
        path: profile.path,
      },
    }) satisfies JsonValue,
};
