/*
 * Describes a configured guide and turns it into JSON and back. The type and the object share a
 * name, so one import brings both. Reading ends in the same two makers that other code uses, so
 * stored guides are trimmed and filled in by the same rules.
 */
import { EpgGuideKind } from '../../app/enumerations/sources.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';

/** A TV guide as the user configured it: the one of a source, or an address of its own. */
export interface EpgGuide {
  readonly id: string;
  readonly kind: EpgGuideKind;
  readonly sourceId: string | null;
  readonly url: string | null;
  readonly label: string | null;
  readonly enabled: boolean;
}

interface CustomGuide {
  readonly id: string;
  readonly url: string;
  readonly label?: string | null;
  readonly enabled?: boolean;
}

export const EpgGuide = {
  // A label of nothing but spaces becomes null, as if none was given.
  custom({ id, url, label, enabled = true }: CustomGuide): EpgGuide {
    return {
      id,
      kind: 'custom',
      sourceId: null,
      url: url.trim(),
      label: label?.trim() || null,
      enabled,
    };
  },

  // The guide takes the source's id as its own, so a source has one such guide.
  sourceOwn(sourceId: string, enabled = true): EpgGuide {
    return { id: sourceId, kind: 'sourceOwn', sourceId, url: null, label: null, enabled };
  },

  // What is null is left out, and reading gives null for it again.
  toJson({ id, kind, sourceId, url, label, enabled }: EpgGuide): JsonObject {
    return {
      id,
      kind: EpgGuideKind.textOf(kind),
      ...(sourceId !== null && { source_id: sourceId }),
      ...(url !== null && { url }),
      ...(label !== null && { label }),
      enabled,
    };
  },

  /** None for what is no guide; the other guides of its list stay. */
  fromJson(json: JsonObject): EpgGuide | null {
    const kind = EpgGuideKind.fromText(json.kind);
    // Only a stored false turns a guide off; where the field is missing, it is on.
    const enabled = json.enabled !== false;
    if (kind === 'sourceOwn') {
      const sourceId = textIn(json.source_id);
      return sourceId ? EpgGuide.sourceOwn(sourceId, enabled) : null;
    }
    const [id, url] = [textIn(json.id), textIn(json.url)];
    if (!kind || !id || !url.trim()) return null;
    return EpgGuide.custom({ id, url, label: textIn(json.label), enabled });
  },
};

/**
 * Values of another type count as missing, so they are refused or left out by the checks above and
 * don't throw.
 */
function textIn(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
