import type { HostSecrets } from '../../platform/host/secrets.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import type { SyncOp } from './sync_op.ts';

const PREFIX = 'sync.password/';

/** Keeps the passwords of waiting sources among the secrets: the outbox itself lies in the clear. */
export class SyncOpPasswords {
  constructor(private readonly secrets: HostSecrets) {}

  /** Answers the op as it may be stored. */
  async hide(op: SyncOp): Promise<SyncOp> {
    const password = configOf(op.data)?.password;
    if (typeof password !== 'string') return op;
    await this.secrets.change({ [PREFIX + op.opId]: password });
    return withPassword(op, null);
  }

  /** Answers the ops as they were queued; one whose password is lost stays without it. */
  async join(ops: readonly SyncOp[]): Promise<readonly SyncOp[]> {
    if (!ops.some(lacksPassword)) return ops;
    const secrets = await this.secrets.readAll();
    return ops.map((op) =>
      lacksPassword(op) ? withPassword(op, secrets[PREFIX + op.opId] ?? null) : op,
    );
  }

  /** What fails now is tried next time. */
  async forgetOthers(readOpIds: () => Promise<ReadonlySet<string>>): Promise<void> {
    try {
      const keys = Object.keys(await this.secrets.readAll()).filter((key) =>
        key.startsWith(PREFIX),
      );
      if (keys.length === 0) return;
      const needed = await readOpIds();
      const spare = keys.filter((key) => !needed.has(key.slice(PREFIX.length)));
      await this.secrets.change(Object.fromEntries(spare.map((key) => [key, null] as const)));
    } catch (error) {
      AppErrorReporter.report(error, 'secure_storage_clear_sync');
    }
  }
}

/** Whether the op has a password that does not stand in it. */
export function lacksPassword({ data }: SyncOp): boolean {
  return configOf(data)?.password === null;
}

function withPassword(op: SyncOp, password: string | null): SyncOp {
  return { ...op, data: { ...op.data, config_values: { ...configOf(op.data), password } } };
}

function configOf(data: JsonObject | undefined): JsonObject | undefined {
  return isJsonObject(data?.config_values) ? data.config_values : undefined;
}
