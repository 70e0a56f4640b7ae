import type { Reader } from '../../platform/providers/providers.ts';
import { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { deleteSource } from '../refresh/change_source.ts';
import { refreshGuideAlone, refreshSource } from '../refresh/refresh_source.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { addonRecord } from './add_source.ts';
import { checkSource, type SourceCheck } from './check_source.ts';
import {
  addonConfig,
  editedPlaylist,
  editedXtreamAccount,
  type SourceEdit,
  type TypedPlaylist,
  type TypedXtreamAccount,
} from './typed_source.ts';

/** Takes only what was changed. */
export function updateXtreamSource(
  providers: Reader,
  sourceId: string,
  changes: Partial<TypedXtreamAccount>,
): Promise<SourceRecord> {
  return updateTypedSource(providers, sourceId, editedXtreamAccount(changes));
}

export function updateM3uSource(
  providers: Reader,
  sourceId: string,
  changes: Partial<TypedPlaylist>,
): Promise<SourceRecord> {
  return updateTypedSource(providers, sourceId, editedPlaylist(changes));
}

/** An addon at another address is another source, which takes the old one's place. */
export async function updateStremioAddon(
  providers: Reader,
  sourceId: string,
  addonUrl: string,
): Promise<SourceRecord> {
  const present = await providers.read(sourcesRepositoryProvider).listSources();
  const configValues = addonConfig(addonUrl, present);
  const check = await checkSource(providers, { type: 'stremio', configValues });
  // Read now: it may have been deleted, moved or switched off while the addon was asked.
  const { isActive, sortOrder } = await findSource(providers, sourceId);
  const record = { ...addonRecord(configValues, check, sortOrder), isActive };
  await providers.read(sourcesRepositoryProvider).upsertSource(record);
  if (record.id === sourceId) {
    await providers.read(sourcesNotifierProvider.notifier).reloadList();
  } else {
    await deleteSource(providers, sourceId);
  }
  return record;
}

/** Asks a source again whether it can be used. */
export async function revalidateSource(providers: Reader, sourceId: string): Promise<SourceRecord> {
  const stored = await findSource(providers, sourceId);
  const check = await checkSource(providers, stored, { noAdapter: 'SOURCE_TYPE_UNSUPPORTED' });
  const source = await editSource(providers, sourceId, (record) =>
    afterCheck(record, stored, check),
  );
  const isToBeRead = check.validation.ok && source.isActive;
  // Who switched it on has had it read.
  if (isToBeRead) providers.read(sourceIndexingCoordinatorProvider).scheduleSync(sourceId);
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  if (isToBeRead) refreshGuideAlone(providers, sourceId, { force: false });
  return source;
}

export async function setSingleDevicePlayback(
  providers: Reader,
  sourceId: string,
  enforceSingleDevicePlayback: boolean,
): Promise<void> {
  await editSource(providers, sourceId, (record) => ({ ...record, enforceSingleDevicePlayback }));
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
}

async function updateTypedSource(
  providers: Reader,
  sourceId: string,
  edit: SourceEdit,
): Promise<SourceRecord> {
  const edited = (record: SourceRecord): SourceRecord => ({
    ...record,
    name: edit.name ?? record.name,
    configValues: { ...record.configValues, ...edit.configValues },
  });
  const stored = await findSource(providers, sourceId);
  const check = await checkSource(providers, edited(stored));
  const source = await editSource(providers, sourceId, (record) => {
    const next = edited(record);
    const isSamePlaylist = record.configValues['m3uUrl'] === next.configValues['m3uUrl'];
    // Another playlist names another guide.
    const epgUrl = isSamePlaylist ? record.epgUrl : undefined;
    return afterCheck({ ...next, epgUrl }, stored, check);
  });
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  await refreshSource(providers, sourceId, {
    refreshGuide: source.isActive,
    before: stored.configValues,
  });
  return source;
}

/** `before` is the record from before the check, during which a source may have been read. */
function afterCheck(
  record: SourceRecord,
  before: SourceRecord,
  { validation, facts }: SourceCheck,
): SourceRecord {
  const { ok, guideUrl, maxConnections } = validation;
  // What an addition takes from its check comes with the first good one; then it is the user's.
  const isFirstGoodCheck = ok && neverPassedCheck(before);
  return {
    ...SourceRecord.copyWith(record, facts),
    // It was off because it didn't work; one that is off since the check began was switched off by its user.
    isActive: record.isActive || (isFirstGoodCheck && !before.isActive),
    epgUrl: record.epgUrl ?? guideUrl,
    enforceSingleDevicePlayback:
      record.enforceSingleDevicePlayback || (isFirstGoodCheck && maxConnections === 1),
  };
}

function neverPassedCheck({ health, channelCount = 0, hasVod = false }: SourceRecord): boolean {
  return health === 'unhealthy' && channelCount === 0 && !hasVod;
}

async function findSource(providers: Reader, sourceId: string): Promise<SourceRecord> {
  return found(await providers.read(sourcesRepositoryProvider).findById(sourceId));
}

async function editSource(
  providers: Reader,
  sourceId: string,
  edit: (record: SourceRecord) => SourceRecord,
): Promise<SourceRecord> {
  return found(await providers.read(sourcesRepositoryProvider).editSource(sourceId, edit));
}

function found(source: SourceRecord | undefined): SourceRecord {
  if (!source) throw new Error('SOURCE_NOT_FOUND');
  return source;
}
