import type { JsonObject } from '../../platform/json/json_object.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';

export const SortingCriterion = enumeration('SortingCriterion', [
  'language',
  'quality',
  'fileSize',
  'sourcePriority',
  'confidence',
]);
export type SortingCriterion = ValueOf<typeof SortingCriterion>;

/** One wish about which stream of a title comes first. */
export interface SortingRule {
  readonly criterion: SortingCriterion;
  /** What the criterion prefers: a language, a quality, a size. */
  readonly value?: string;
}

export const SortingRule = {
  toJson: ({ criterion, value }: SortingRule): JsonObject => ({
    criterion: SortingCriterion.textOf(criterion),
    ...(value !== undefined && { value }),
  }),

  /** None for a criterion that this version doesn't know. */
  fromJson: ({ criterion: text, value }: JsonObject): SortingRule | undefined => {
    const criterion = SortingCriterion.fromText(text);
    return criterion && { criterion, ...(typeof value === 'string' && { value }) };
  },
};
