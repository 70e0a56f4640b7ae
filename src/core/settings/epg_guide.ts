/*
 * Builds the two kinds of guide and turns them to and from the JSON objects that the guide list
 * setting stores. Reading ends in the same builders that create guides, so both ways give the same
 * shape: optional fields are left out rather than set to undefined.
 */
import type { JsonObject } from '../../platform/json/json_object.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const EpgGuideKind = enumeration('EpgGuideKind', ['sourceOwn', 'custom']);
export type EpgGuideKind = ValueOf<typeof EpgGuideKind>;

/** A TV guide as the user configured it: that of a source, or one with an address of its own. */
export interface EpgGuide {
  readonly id: string;
  readonly kind: EpgGuideKind;
  readonly sourceId?: string;
  readonly url?: string;
  readonly label?: string;
  readonly enabled: boolean;
}

interface CustomGuide {
  readonly id: string;
  readonly url: string;
  readonly label?: string;
  readonly enabled?: boolean;
}

export const EpgGuide = {
  custom: ({ id, url, label = '', enabled = true }: CustomGuide): EpgGuide => ({
    id,
    kind: 'custom',
    url: url.trim(),
    ...(label.trim() !== '' && { label: label.trim() }),
    enabled,
  }),

  sourceOwn: (sourceId: string, enabled = true): EpgGuide => ({
    id: sourceId,
    kind: 'sourceOwn',
    sourceId,
    enabled,
  }),

  toJson: ({ id, kind, sourceId, url, label, enabled }: EpgGuide): JsonObject => ({
    id,
    kind: EpgGuideKind.textOf(kind),
    ...(sourceId !== undefined && { source_id: sourceId }),
    ...(url !== undefined && { url }),
    ...(label !== undefined && { label }),
    enabled,
  }),

  /** None for what is no guide; the others of its list stay. */
  fromJson: (json: JsonObject): EpgGuide | undefined => {
    const kind = EpgGuideKind.fromText(json.kind);
    // Only a literal false turns a guide off; a missing or malformed flag leaves it on.
    const enabled = json.enabled !== false;
    if (kind === 'sourceOwn') {
      // The stored id isn't read here, since such a guide takes its source's id as its own.
      const sourceId = textIn(json.source_id);
      return sourceId === '' ? undefined : EpgGuide.sourceOwn(sourceId, enabled);
    }
    const [id, url] = [textIn(json.id), textIn(json.url)];
    // The builder trims the address but accepts an empty one, so blanks are turned away here.
    if (kind !== 'custom' || id === '' || url.trim() === '') return undefined;
    return EpgGuide.custom({ id, url, label: textIn(json.label), enabled });
  },
};

function textIn(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
