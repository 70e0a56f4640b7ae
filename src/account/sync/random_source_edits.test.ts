import { expect, test } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer, type Trouble } from '../../../test/world/stand_in_server.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { SourceField } from '../../sources/records/source_field.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { QuietDevice } from './testing/quiet_device.ts';

/** More of them find more: STORIES=500 in the environment. */
const STORIES = Number(process.env['STORIES'] ?? 2);
/** These two notice a change that is sent again under another id, and a cursor that moved on too early. */
const FIRST_STORY = 7;
const STEPS = 30;
const MUTATIONS = '/v1/sync/mutations';

/** Of one source, by the names that the backend knows. */
type Values = Readonly<Record<string, unknown>>;
/** By the id of the source. */
type Sources = ReadonlyMap<string, Values>;

/** What somebody did to a source since the backend was last told. */
interface Change {
  /** None: the source was deleted. */
  values?: Values;
  hasArrived?: boolean;
}

const valuesOf = (source: Partial<SourceRecord>): Values =>
  Object.fromEntries(
    SourceField.values
      .filter((field) => field in source)
      .map((field) => [SourceField.textOf(field), source[field] ?? null]),
  );

/** What all are to have in the end: of each value the last one that reached the backend for the first time. */
class Truth {
  readonly sources = new Map<string, Values>();

  constructor(private readonly backend: BackendPartner) {}

  learn(id: string, change: Change): void {
    if (change.hasArrived) return;
    change.hasArrived = true;
    // Whoever changes a source that others deleted brings all of it back.
    const known = this.sources.get(id) ?? this.atBackend().get(id);
    if (change.values) this.sources.set(id, { ...known, ...change.values });
    else this.sources.delete(id);
  }

  atBackend(): Sources {
    const records = this.backend.account.records.existing('', 'source');
    return new Map(records.map(({ identity, data }) => [String(identity.source_id), data]));
  }
}

/** Somebody with a device. */
class Person {
  private readonly unsent = new Map<string, Change>();
  private readonly unanswered = new Map<string, Change>();

  private constructor(
    readonly name: string,
    private readonly folder: string,
    private readonly backend: BackendPartner,
    private readonly truth: Truth,
    private device: QuietDevice,
  ) {}

  static async start(name: string, backend: BackendPartner, truth: Truth): Promise<Person> {
    const folder = await temporaryFolder();
    const device = await QuietDevice.start(folder, backend);
    return new Person(name, folder, backend, truth, device);
  }

  async list(): Promise<Sources> {
    const sources = await this.repository.listSources();
    return new Map(sources.map((source) => [source.id, valuesOf(source)]));
  }

  async edit(id: string, changes: Partial<SourceRecord>): Promise<void> {
    await this.repository.editSource(id, (source) => ({ ...source, ...changes }));
    const values = { ...this.unsent.get(id)?.values, ...valuesOf(changes) };
    this.unsent.set(id, { values });
  }

  /** The outbox hears nothing of it, and has nothing else of the source: else this would go later. */
  async editWithoutProfile(id: string, changes: Partial<SourceRecord>): Promise<void> {
    const isWaiting = this.unsent.has(id) || this.unanswered.has(id);
    if (!isWaiting) this.device.useProfile(undefined);
    await this.edit(id, changes);
    this.device.useProfile('anna');
  }

  async delete(id: string): Promise<void> {
    if (await this.repository.deleteSource(id)) await this.repository.queueSourceDelete(id);
    this.unanswered.delete(id);
    this.unsent.set(id, {});
  }

  async add(source: SourceRecord): Promise<void> {
    const { id } = source;
    const stored = await this.repository.loadRecords();
    await this.repository.upsertSource(source);
    this.unanswered.delete(id);
    // What is new to a device gives way to what others have of it already.
    const isNew = !stored.some((record) => record.id === id);
    this.unsent.set(id, { values: isNew ? {} : valuesOf(source) });
  }

  /** The trouble hits all requests after so many. */
  async sync(trouble?: Trouble & { readonly after: number }): Promise<void> {
    const { server } = this.backend;
    const begin = server.requestsTo(MUTATIONS).length;
    const repaired = trouble && server.disturb(MUTATIONS, trouble);
    await this.device.sync();
    repaired?.();
    for (const [index, { body }] of server.requestsTo(MUTATIONS).slice(begin).entries()) {
      const { ops } = JSON.parse(body.toString()) as { ops: { identity: JsonObject }[] };
      const isAnswered = !trouble || index < trouble.after;
      for (const { identity } of ops) {
        this.tell(String(identity.source_id), isAnswered, isAnswered || !trouble.hangUp);
      }
    }
  }

  async restart(): Promise<void> {
    await this.device.stop();
    this.device = await QuietDevice.start(this.folder, this.backend);
  }

  openProfile(id: string): void {
    this.device.useProfile(id);
  }

  stop(): Promise<void> {
    return this.device.stop();
  }

  private get repository() {
    return this.device.app.read(sourcesRepositoryProvider);
  }

  private tell(id: string, isAnswered: boolean, isHeard: boolean): void {
    const change = this.unanswered.get(id) ?? this.unsent.get(id);
    if (!change) return;
    if (change === this.unsent.get(id)) this.unsent.delete(id);
    if (isHeard) this.truth.learn(id, change);
    if (isAnswered) this.unanswered.delete(id);
    else this.unanswered.set(id, change);
  }
}

/** Whole numbers from 0 up to a limit: the same ones for the same seed. */
function randomNumbers(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit;
  };
}

test(
  'whatever is changed, lost and sent again, all devices have what was said last',
  async () => {
    const backend = startBackend(await StandInServer.start());
    const truth = new Truth(backend);
    const everybody = await Promise.all(
      ['TV', 'phone', 'desk'].map((name) => Person.start(name, backend, truth)),
    );
    let count = 0;
    const configValues = () => ({ baseUrl: 'http://panel.test', password: `p${++count}` });
    const newSource = (id: string) =>
      sourceOf(id, { name: `n${++count}`, sortOrder: ++count, configValues: configValues() });

    /** Answers what was done. */
    const act = async (person: Person, random: (limit: number) => number): Promise<string> => {
      const id = `s${1 + random(2)}`;
      const source = (await person.list()).get(id);
      const kind = random(20);
      const after = random(4) === 0 ? 1 : 0;
      if (kind < 5) return (await person.sync(), 'syncs');
      if (kind < 8) return (await person.sync({ breakOffAfter: 9, after }), `lost answer ${after}`);
      if (kind < 10) return (await person.sync({ hangUp: true, after }), `lost request ${after}`);
      if (kind === 10) return (await person.restart(), 'restarts');
      if (kind === 11) return (person.openProfile('ben'), 'opens another profile');
      if (!source) return (await person.add(newSource(id)), `adds ${id} up to ${count}`);
      if (kind === 12) return (await person.delete(id), `deletes ${id}`);
      const edits: readonly Partial<SourceRecord>[] = [
        { name: `n${++count}` },
        { sortOrder: ++count },
        { configValues: configValues() },
        { isActive: source.is_active !== true },
      ];
      const edit = edits[random(edits.length)]!;
      const what = `${id} ${JSON.stringify(edit)}`;
      if (kind > 13) return (await person.edit(id, edit), what);
      return (await person.editWithoutProfile(id, edit), `${what} without a profile`);
    };

    for (let story = FIRST_STORY; story < FIRST_STORY + STORIES; story++) {
      const random = randomNumbers(story);
      const people = everybody.slice(random(2));
      const told = [`Story ${story}`];
      for (let step = 0; step < STEPS; step++) {
        const person = people[random(people.length)]!;
        told.push(`${person.name}: ${await act(person, random)}`);
      }
      for (const person of [...everybody, ...everybody]) await person.sync();
      expect(truth.atBackend(), told.join('\n')).toEqual(truth.sources);
      for (const person of everybody) {
        expect(await person.list(), [...told, person.name].join('\n')).toEqual(truth.sources);
      }
    }
    for (const person of everybody) await person.stop();
    await backend.server.close();
  },
  // A busy machine takes ten seconds for each.
  30_000 * STORIES,
);
