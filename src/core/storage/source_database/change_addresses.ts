import { clauseFor } from './full_text_index.ts';
import type { SourceDatabase } from './source_database.ts';
import { writePatiently } from './write_patiently.ts';

interface RenamedFolder {
  readonly sourceId: string;
  /** What the addresses begin with, up to the folder. */
  readonly parent: string;
  /** The folder's new name, whatever it was called. */
  readonly name: string;
}

/** Renames a folder in the addresses of a source's streams. */
export async function changeAddresses(
  source: SourceDatabase,
  { sourceId, parent, name }: RenamedFolder,
): Promise<void> {
  const { fullText } = source;
  const belowParent = 'substr(stream_url, length(parent) + 1)';
  // A large source takes a moment, in which the shared handle would answer nobody.
  const database = await source.openAnother();
  try {
    // In pieces, so that others who write get their turn.
    for (const rows of await fullText.piecesOf(database, { sourceId })) {
      await writePatiently(database, (transaction) =>
        transaction.execute(
          `UPDATE ${fullText.table}
           SET stream_url = folder || substr(${belowParent}, instr(${belowParent}, '/') + 1)
           FROM (SELECT ? AS parent, ? AS folder)
           WHERE ${clauseFor(rows)} AND substr(stream_url, 1, length(parent)) = parent
             AND substr(stream_url, 1, length(folder)) <> folder`,
          [parent, `${parent}${name}/`, sourceId],
        ),
      );
    }
  } finally {
    await database.close();
  }
}
