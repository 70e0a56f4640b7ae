/*
 * Supplies a fixed demo source while demo mode is on, and undefined otherwise. The list of active
 * sources asks here first and shows the demo alone, without reading the stored sources.
 */
import { provider } from '../../platform/providers/providers.ts';
import { SourceKind } from '../records/source_kind.ts';
import type { SourceRecord } from '../records/source_record.ts';

const DEMO_SOURCE: SourceRecord = {
  id: 'demo_live',
  name: 'Demo',
  type: SourceKind.m3u,
  health: 'healthy',
  isActive: true,
  configValues: { m3uUrl: '' },
  indexState: 'idle',
  episodeIndexState: 'idle',
  enforceSingleDevicePlayback: false,
  sortOrder: 0,
  syncState: 'synced',
};

/** Nothing in the app sets it. */
export const demoModeProvider = provider(() => false);

export const demoSourceProvider = provider((ref) =>
  ref.watch(demoModeProvider) ? DEMO_SOURCE : undefined,
);
