/*
 * Settles one change from a device against the stored records. A change of unknown kind or with an
 * incomplete identity is rejected before anything is written; then it is deleted or stored, except
 * that progress which is behind the stored one is turned down. Every result repeats the op_id, by
 * which the device can tell which change it answers.
 */
import type { BackendRecords, StoredRecord } from './records.ts';

type Json = Readonly<Record<string, unknown>>;

/** A change as a device sends it. */
export interface Mutation {
  readonly op_id: string;
  readonly kind: string;
  readonly action: 'put' | 'delete';
  readonly identity: Json;
  readonly data?: Json;
}

export interface MutationResult {
  readonly op_id: string;
  readonly status: 'applied' | 'superseded' | 'rejected';
  /**
   * Told only when a put was applied.
   */
  readonly seq?: number;
  /**
   * Told only with superseded: the stored state, which the device can take over.
   */
  readonly data?: Json;
  readonly reason?: string;
}

const TITLE = ['provider', 'media_type', 'content_id'];
/**
 * What an identity must name for each kind. Progress may name an episode too, but it is not
 * required.
 */
const IDENTITIES: Readonly<Record<string, readonly string[]>> = {
  account_flag: ['flag_key'],
  epg_binding: ['channel_id', 'source_id'],
  favorite: TITLE,
  live_group: ['source_id'],
  live_last_channel: ['source_id'],
  progress: TITLE,
  setting: ['field_key'],
  source: ['source_id'],
  zap_history: ['channel_id', 'source_id'],
};

/** Decides on a change of a device, and keeps it if it is to be kept. */
export function settleMutation(
  records: BackendRecords,
  profileId: string,
  { op_id, kind, action, identity, data = {} }: Mutation,
  originDevice: string,
): MutationResult {
  const needed = IDENTITIES[kind];
  if (!needed) return { op_id, status: 'rejected', reason: `unknown kind ${kind}` };
  // Null counts as missing just like an absent member, while 0 passes.
  const missing = needed.find((name) => (identity[name] ?? '') === '');
  if (missing) return { op_id, status: 'rejected', reason: `${missing} is missing` };

  if (action === 'delete') {
    // A put without data marks a record as gone. There may be several of them or none, so the
    // result names no seq and is applied either way.
    for (const gone of recordsNamedBy(records, profileId, kind, identity)) {
      records.put(profileId, { kind, identity: gone, originDevice });
    }
    return { op_id, status: 'applied' };
  }
  const known = records.find(profileId, { kind, identity });
  // A deleted record has no data and holds nothing back, so progress can start again from any
  // position.
  if (kind === 'progress' && known?.data && isBehind(data, known.data)) {
    return { op_id, status: 'superseded', data: { ...known.data, updated_at: known.updatedAt } };
  }
  const { seq } = records.put(profileId, { kind, identity, data, originDevice });
  return { op_id, status: 'applied', seq };
}

/** A title without an episode takes all its episodes along. */
function recordsNamedBy(
  records: BackendRecords,
  profileId: string,
  kind: string,
  identity: Json,
): readonly Json[] {
  // The mere presence of episode_number makes it one record, whatever its value.
  if (kind !== 'progress' || 'episode_number' in identity) return [identity];
  const ofTitle = ({ identity: other }: StoredRecord): boolean =>
    TITLE.every((name) => other[name] === identity[name]);
  const episodes = records.existing(profileId, kind).filter(ofTitle);
  return episodes.map((episode) => episode.identity);
}

/** Who went back on purpose wins; else who finished, and then who is further. */
function isBehind(sent: Json, known: Json): boolean {
  // Missing members count as 0, so a first generation need not be sent.
  const number = (json: Json, name: string): number => Number(json[name] ?? 0);
  const generations = number(sent, 'generation') - number(known, 'generation');
  // A higher generation wins whatever the position: generation 3 at 0 seconds replaces generation
  // 2 at 3000.
  if (generations !== 0) return generations < 0;
  if (sent.completed === true && known.completed !== true) return false;
  // An equal position counts as behind, so sending 120 seconds twice stores it once and supersedes
  // the second.
  return number(sent, 'position_seconds') <= number(known, 'position_seconds');
}
