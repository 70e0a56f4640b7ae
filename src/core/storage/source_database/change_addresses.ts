import { clauseFor } from './full_text_index.ts';
import type { SourceDatabase } from './source_database.ts';
import { writePatiently } from './write_patiently.ts';

interface ChangedAddresses {
  readonly sourceId: string;
  /** What they begin with, and what takes its place. */
  readonly from: string;
  readonly to: string;
}

/** Changes how the addresses of a source's streams begin. */
export async function changeAddresses(
  source: SourceDatabase,
  { sourceId, from, to }: ChangedAddresses,
): Promise<void> {
  const { fullText } = source;
  // A large source takes a moment, in which the shared handle would answer nobody.
  const database = await source.openAnother();
  try {
    // In pieces, so that others who write get their turn.
    for (const rows of await fullText.piecesOf(database, { sourceId })) {
      await writePatiently(database, (transaction) =>
        // Their words stay the same.
        fullText.suspend(transaction, async () => {
          await transaction.execute(
            `UPDATE ${fullText.table} SET stream_url = ? || substr(stream_url, length(?) + 1)
             WHERE ${clauseFor(rows)} AND substr(stream_url, 1, length(?)) = ?`,
            [to, from, sourceId, from, from],
          );
        }),
      );
    }
  } finally {
    await database.close();
  }
}
