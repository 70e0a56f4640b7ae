import { readFile, writeFile } from 'node:fs/promises';
import { readNumber, readText } from '../../../platform/database/row_readers.ts';
import type { SharedDatabase } from '../shared_database.ts';

/** Damages the pages that hold a table's rows. The file still opens, and only a later statement fails. */
export async function damageRows(
  file: Pick<SharedDatabase, 'open' | 'close'>,
  table: string,
): Promise<void> {
  const database = await file.open();
  const [main = {}] = await database.query('PRAGMA database_list');
  const pages = await database.query('SELECT pageno, pgsize FROM dbstat WHERE name = ?', [table]);
  // Rows that still stand in the log beside the file would be read from there.
  await database.query('PRAGMA wal_checkpoint(TRUNCATE)');
  await file.close();
  const path = readText(main, 'file') ?? '';
  const content = await readFile(path);
  for (const page of pages) {
    const [number = 0, size = 0] = [readNumber(page, 'pageno'), readNumber(page, 'pgsize')];
    content.fill(0xff, (number - 1) * size, number * size);
  }
  await writeFile(path, content);
}
