import {
  isJsonObject,
  numberMember,
  optionalText,
  requiredText,
  textMember,
} from '../../platform/json/json_object.ts';
import type { StremioType } from '../../sources/stremio/client/stremio_addon_client.ts';

/** Which stream of an addon this is, wherever it lies: such addresses are good for minutes or hours only. */
export interface StreamOrigin {
  readonly sourceId: string;
  /** What the addon was asked for. */
  readonly type: StremioType;
  readonly titleId: string;
  /** Whose words tell no language. */
  readonly title: string;
  /** How the addon describes it, which tells it from the others of the title. */
  readonly name: string;
  /** That changes less, but some addons call all files alike. */
  readonly file?: string;
  /** When the addon offered it, in milliseconds. */
  readonly at: number;
}

export const StreamOrigin = {
  toJson: (origin: StreamOrigin | undefined) => (origin ? { ...origin } : undefined),

  fromJson(json: unknown): StreamOrigin | undefined {
    if (!isJsonObject(json)) return undefined;
    return {
      sourceId: requiredText(json, 'sourceId'),
      type: json['type'] === 'series' ? 'series' : 'movie',
      titleId: requiredText(json, 'titleId'),
      title: textMember(json, 'title', ''),
      name: textMember(json, 'name', ''),
      file: optionalText(json, 'file'),
      at: numberMember(json, 'at', 0),
    };
  },
};
