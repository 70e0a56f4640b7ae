import { sameValue } from '../../platform/providers/providers.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import type { SourceConfig } from '../records/source_config.ts';
import type { SourceRecord } from '../records/source_record.ts';

/** What another device did to a source. */
export type SourceChange =
  | {
      /** An update counts when it changed how the source or its guide is reached, or whether it is on. */
      readonly type: 'created' | 'updated';
      readonly sourceId: string;
      readonly isActive: boolean;
      readonly changedAt?: Date;
      /** How an updated one was reached until then. */
      readonly before?: SourceConfig;
    }
  | { readonly type: 'deleted'; readonly sourceId: string };

/** What a record of the backend changes here: nothing when the source is on and reached as before. */
export function sourceChangesOf(
  own: SourceRecord | undefined,
  remote: SourceRecord,
): readonly SourceChange[] {
  if (own && sameValue(whatIsRead(own), whatIsRead(remote))) return [];
  return [
    {
      type: own ? 'updated' : 'created',
      sourceId: remote.id,
      isActive: remote.isActive,
      changedAt: parseIsoTime(remote.updatedAt ?? ''),
      before: own?.configValues,
    },
  ];
}

function whatIsRead({ isActive, configValues, epgUrl }: SourceRecord) {
  return { isActive, configValues, epgUrl };
}
