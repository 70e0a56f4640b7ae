import type { JsonObject } from '../../platform/json/json_object.ts';
import { SortingCriterion } from '../enumerations/sources.ts';

/** One wish about which stream of a title comes first. */
export interface SortingRule {
  readonly criterion: SortingCriterion;
  /** What the criterion prefers: a language, a quality, a size. */
  readonly value: string | null;
}

export const SortingRule = {
  toJson({ criterion, value }: SortingRule): JsonObject {
    return { criterion: SortingCriterion.textOf(criterion), ...(value !== null && { value }) };
  },

  /** None for a criterion that this version doesn't know. */
  fromJson(json: JsonObject): SortingRule | null {
    const criterion = SortingCriterion.fromText(json.criterion);
    if (!criterion) return null;
    return { criterion, value: typeof json.value === 'string' ? json.value : null };
  },
};
