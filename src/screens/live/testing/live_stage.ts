/*
 * Builds a provider container for tests of live screens. Leases, history, settings, catalogue and
 * surface are fakes, while the start queue, the current playback and the current channel are left
 * as they are. The fakes write what happens into steps and events, so a test can compare the order
 * of effects with a plain list. Tests steer the stage through its fields and mocks, and use a new
 * stage each time because the lists and providers keep what happened.
 */
import { vi } from 'vitest';
import {
  type PlaybackLeaseNotifier,
  playbackLeaseProvider,
} from '../../../account/leases/playback_lease_notifier.ts';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import {
  type AnalyticsService,
  analyticsServiceProvider,
} from '../../../core/analytics/analytics_service.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { surfaceDetectionProvider } from '../../../core/environment/surface_detection.ts';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { userScopeReaderProvider } from '../../../core/session/user_scope.ts';
import type { AppSettings } from '../../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import type { LiveCatalogDb } from '../../../live/catalog/live_catalog_db.ts';
import { liveCatalogDbProvider } from '../../../live/catalog/live_catalog_db_provider.ts';
import { channelOf } from '../../../live/catalog/testing/channels.ts';
import { currentLiveChannelProvider } from '../../../live/channels/current_live_channel.ts';
import { liveStartChannelProvider } from '../../../live/channels/live_start_channel.ts';
import {
  addZapHistoryEntryProvider,
  lastChannelUseCaseProvider,
  saveLastChannelProvider,
} from '../../../live/history/live_history_use_cases.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../../sources/adapters/source_request_options_provider.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';

/** What live screens stand on, as far as it decides what plays: it says what the test says. */
export class LiveStage {
  readonly time = new FakeTime();
  /** What happened to leases and memory, in its order. */
  readonly steps: string[] = [];
  readonly events: string[] = [];
  /**
   * Read when the surface provider is computed, not when the stage is built, so a test can still
   * set it before the surface is first asked for.
   */
  surface: AppSurface = 'desktop';
  /** The channel that was watched last. */
  last: LiveChannel | undefined;
  /**
   * Typed after the real notifier's methods, so a test can swap a single answer and still match
   * their signatures. A swapped answer writes no step unless it does so itself.
   */
  readonly leases = {
    beginMainPlayback: vi.fn<PlaybackLeaseNotifier['beginMainPlayback']>(
      async ({ sourceId, switching }) => {
        // liveChannel names sources after channels, so a start of a writes 'begin a' when nothing
        // played before and 'switch a' when something did.
        this.steps.push(`${switching ? 'switch' : 'begin'} ${sourceId}`);
        return true;
      },
    ),
    releaseMainPlayback: vi.fn<PlaybackLeaseNotifier['releaseMainPlayback']>(
      async () => void this.steps.push('release'),
    ),
    endTracking: () => void this.steps.push('end tracking'),
  };
  /**
   * Has to stand below time and leases: fields are set from top to bottom, and the overrides use
   * those two at once. surface and last are read inside functions and so may change later.
   */
  readonly providers = new ProviderContainer({
    overrides: [
      ...this.time.overrides,
      overrideValue(
        playbackLeaseProvider.notifier,
        this.leases as unknown as PlaybackLeaseNotifier,
      ),
      overrideValue(analyticsServiceProvider, {
        // Joined into one line that is easy to compare, such as 'playback, fail,
        // bootstrap:PLAYBACK_CONFLICT'.
        trackEvent: ({ category, action, name }: Record<string, string>) =>
          void this.events.push(`${category}, ${action}, ${name}`),
      } as unknown as AnalyticsService),
      overrideValue(userScopeReaderProvider, async () => undefined),
      override(
        surfaceDetectionProvider,
        asyncProvider(() => this.surface),
      ),
      override(
        appSettingsProvider,
        asyncProvider(() => ({ showAdultContent: false }) as AppSettings),
      ),
      override(
        sourceRequestOptionsProvider,
        asyncProvider(() => ({ userAgent: 'Orvy', timeoutMs: 1000 })),
      ),
      override(
        liveStartChannelProvider,
        asyncProvider(() => this.last),
      ),
      overrideValue(liveCatalogDbProvider, {
        // Ignores the ids it is asked for and answers with the last channel, or with an empty list
        // if there is none.
        channelsByIds: async () => (this.last ? [this.last] : []),
        groups: async () => [],
      } as unknown as LiveCatalogDb),
      overrideValue(lastChannelUseCaseProvider, {
        // Comes from the same field as the start channel and the catalogue, so setting last makes
        // all three agree.
        load: async () => this.last && { channelId: this.last.id, channelName: this.last.name },
      }),
      overrideValue(saveLastChannelProvider, async ({ channelName }) => {
        this.steps.push(`remember ${channelName}`);
      }),
      overrideValue(addZapHistoryEntryProvider, async () => undefined),
    ],
  });

  /** The titles of what plays and of the current channel. */
  get playing(): readonly (string | undefined)[] {
    // The two are read separately, so a state in which they disagree shows up as a pair like ['b',
    // 'a'].
    return [
      this.providers.read(currentPlaybackProvider)?.title,
      this.providers.read(currentLiveChannelProvider)?.channel.name,
    ];
  }

  /** Has the backend think about the next lease until the answer is called. */
  holdLease(): () => void {
    // The empty function only fills the variable until the Promise constructor, which runs its
    // callback at once, puts the real answer in its place.
    let answer = (): void => undefined;
    const answered = new Promise<boolean>((resolve) => {
      answer = () => resolve(true);
    });
    // Holds one claim only; the one after it gets the default answer without waiting.
    this.leases.beginMainPlayback.mockImplementationOnce(() => answered);
    return answer;
  }
}

/** Of a source of its own. */
export function liveChannel(name: string, values: Partial<LiveChannel> = {}): LiveChannel {
  // values come last and win over the source: liveChannel('a', { sourceId: 's1' }) is channel a
  // from 's1'.
  return channelOf(name, { sourceId: name, ...values });
}
