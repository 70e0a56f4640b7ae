import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import type { HostSecrets } from '../../platform/host/secrets.ts';
import type { SourceRecord } from '../records/source_record.ts';

const PREFIX = 'sources.password/';

/** Passwords by the id of their source. */
type Passwords = ReadonlyMap<string, string>;

/** Keeps the passwords of the sources among the secrets, apart for each stored list. */
export class SourcePasswords {
  constructor(private readonly secrets: HostSecrets) {}

  async readAll(listKey: string): Promise<Passwords> {
    const prefix = prefixOf(listKey);
    const entries = Object.entries(await this.secrets.readAll());
    return new Map(
      entries
        .filter(([key]) => key.startsWith(prefix))
        .map(([key, password]) => [key.slice(prefix.length), password]),
    );
  }

  /** Before the list is stored without them, so that no password is in neither place. */
  async keep(listKey: string, records: readonly SourceRecord[]): Promise<void> {
    const prefix = prefixOf(listKey);
    const passwords = [...passwordsOf(records)];
    await this.secrets.change(
      Object.fromEntries(passwords.map(([id, password]) => [prefix + id, password] as const)),
    );
  }

  /** After the list was stored: what it no longer needs goes. What fails now is tried next time. */
  async forgetOthers(listKey: string, records: readonly SourceRecord[]): Promise<void> {
    const needed = passwordsOf(records);
    const prefix = prefixOf(listKey);
    try {
      const spare = [...(await this.readAll(listKey)).keys()].filter((id) => !needed.has(id));
      await this.secrets.change(
        Object.fromEntries(spare.map((id) => [prefix + id, null] as const)),
      );
    } catch (error) {
      AppErrorReporter.report(error, 'secure_storage_clear_source');
    }
  }
}

/** A source that is being deleted needs no password any more. */
function passwordsOf(records: readonly SourceRecord[]): Passwords {
  return new Map(
    records
      .filter(({ syncState }) => syncState !== 'pendingDelete')
      .flatMap(({ id, configValues: { password } }) =>
        password === undefined ? [] : [[id, password] as const],
      ),
  );
}

function prefixOf(listKey: string): string {
  // Both parts may hold any letter, so one of them is encoded.
  return `${PREFIX}${encodeURIComponent(listKey)}/`;
}
