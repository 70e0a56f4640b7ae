import { beforeEach, expect, test, vi } from 'vitest';
import {
  type PlaybackLeaseNotifier,
  playbackLeaseProvider,
} from '../../../account/leases/playback_lease_notifier.ts';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import {
  type AnalyticsService,
  analyticsServiceProvider,
} from '../../../core/analytics/analytics_service.ts';
import { PlaybackConflictException } from '../../../core/errors/value_validation_errors.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { channelOf } from '../../../live/catalog/testing/channels.ts';
import {
  addZapHistoryEntryProvider,
  saveLastChannelProvider,
} from '../../../live/history/live_history_use_cases.ts';
import { currentLiveChannelProvider } from '../../../live/providers/current_live_channel.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../../sources/adapters/source_request_options_provider.ts';
import { startLiveChannelPlayback } from './live_starts.ts';

/** What happened to leases and memory, in its order. */
let steps: string[];
let events: string[];
let providers: ProviderContainer;

const leases = {
  beginMainPlayback: vi.fn<PlaybackLeaseNotifier['beginMainPlayback']>(),
  releaseMainPlayback: vi.fn<PlaybackLeaseNotifier['releaseMainPlayback']>(),
  endTracking: () => void steps.push('end tracking'),
};

beforeEach(() => {
  steps = [];
  events = [];
  leases.beginMainPlayback.mockReset().mockImplementation(async ({ sourceId, switching }) => {
    steps.push(`${switching ? 'switch' : 'begin'} ${sourceId}`);
  });
  leases.releaseMainPlayback.mockReset().mockImplementation(async () => void steps.push('release'));
  const analytics = {
    trackEvent: ({ category, action, name }: Record<string, string>) =>
      void events.push(`${category}, ${action}, ${name}`),
  };
  providers = new ProviderContainer({
    overrides: [
      overrideValue(playbackLeaseProvider.notifier, leases as unknown as PlaybackLeaseNotifier),
      overrideValue(analyticsServiceProvider, analytics as unknown as AnalyticsService),
      override(
        sourceRequestOptionsProvider,
        asyncProvider(() => ({ userAgent: 'Orvy', timeoutMs: 1000 })),
      ),
      overrideValue(saveLastChannelProvider, async ({ channelName }) => {
        steps.push(`remember ${channelName}`);
      }),
      overrideValue(addZapHistoryEntryProvider, async () => undefined),
    ],
  });
});

const start = (name: string, sourceId = name) =>
  startLiveChannelPlayback(providers, { channel: channelOf(name, { sourceId }) });
const playing = () => [
  providers.read(currentPlaybackProvider)?.title,
  providers.read(currentLiveChannelProvider)?.channel.name,
];

test('of channels that two screens start at the same moment, the later one plays', async () => {
  leases.beginMainPlayback.mockImplementationOnce(
    () => new Promise((resolve) => void setTimeout(resolve, 20)),
  );
  await Promise.all([start('a'), start('b')]);
  expect(playing()).toEqual(['b', 'b']);
  expect(steps).toEqual(['remember a', 'release', 'switch b', 'remember b']);
});

test('a refusal is told, and nothing is current or remembered', async () => {
  leases.beginMainPlayback.mockRejectedValue(new PlaybackConflictException('Busy'));
  expect(await start('a')).toMatchObject({ error: { code: 'PLAYBACK_CONFLICT' } });
  expect(playing()).toEqual([undefined, undefined]);
  expect(steps).toEqual([]);
  expect(events).toEqual(['playback, fail, bootstrap:PLAYBACK_CONFLICT']);
});

test('what one profile was starting does not play for the next one', async () => {
  leases.beginMainPlayback.mockImplementationOnce(async () => {
    providers.read(selectedProfileIdProvider.notifier).select('ben');
  });
  expect(await Promise.all([start('a'), start('b')])).toEqual([{}, {}]);
  expect(playing()).toEqual([undefined, undefined]);
  expect(steps).toEqual(['release']);
  await start('c');
  expect(playing()).toEqual(['c', 'c']);
});

test('a lease that the backend does not take back keeps no channel from starting', async () => {
  await start('a');
  leases.releaseMainPlayback.mockRejectedValue(new Error('INTERNAL_ERROR'));
  await start('b');
  expect(playing()).toEqual(['b', 'b']);
});

test('a channel that does not know its source plays from the one it is started with', async () => {
  const channel = { ...channelOf('a'), sourceId: undefined };
  const { request } = await startLiveChannelPlayback(providers, {
    channel,
    sourceId: 's2',
    sourceName: 'Two',
  });
  expect(request).toMatchObject({ sourceId: 's2', sourceName: 'Two', isLive: true });
  expect(providers.read(currentLiveChannelProvider)?.channel.sourceId).toBe('s2');
});
