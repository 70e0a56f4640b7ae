import type { SqlSession } from '../../../platform/database/sql_session.ts';
import { GUIDE_TABLES } from './guide_schema.ts';

export async function deleteGuideRows(transaction: SqlSession, guideId: string): Promise<void> {
  for (const table of GUIDE_TABLES) {
    await transaction.execute(`DELETE FROM ${table} WHERE guide_id = ?`, [guideId]);
  }
}
