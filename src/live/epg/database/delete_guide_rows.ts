import { rowPieces } from '../../../core/storage/row_pieces.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import { GUIDE_TABLES } from './guide_schema.ts';

/** A guide may have half a million of them. Each piece is followed by what keeps room on the disk. */
export async function deleteProgrammes(
  session: SqlSession,
  guideId: string,
  keepRoom: () => Promise<void>,
): Promise<void> {
  const pieces = await rowPieces(session, 'epg_programs', 'guide_id = ?', [guideId]);
  for (const piece of pieces) {
    await session.execute(`DELETE FROM epg_programs WHERE +guide_id = ? AND ${piece}`, [guideId]);
    await keepRoom();
  }
}

export async function deleteGuideRows(transaction: SqlSession, guideId: string): Promise<void> {
  for (const table of GUIDE_TABLES) {
    await transaction.execute(`DELETE FROM ${table} WHERE guide_id = ?`, [guideId]);
  }
}
