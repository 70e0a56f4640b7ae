/*
 * Stands between the app and the audience tracker and lets a hit through only with the user's
 * consent. The provider puts the tracker together from the HTTP client, the endpoint, the stored
 * visitor id and the audience dimensions, and gives the service a function that looks up the
 * consent.
 */
import { provider } from '../../platform/providers/providers.ts';
import { httpClientProvider } from '../backend/http_client.ts';
import { AppRuntimeInfo } from '../environment/app_runtime_info.ts';
import { clockProvider } from '../environment/clock.ts';
import { appSettingsProvider } from '../settings/app_settings_notifier.ts';
import { keyValueStoreProvider } from '../storage/key_value_store.ts';
import type { AnalyticsEvent } from './analytics_event.ts';
import { accountDimensionProvider, audienceDimensions } from './audience_dimensions.ts';
import { audienceEndpointProvider } from './audience_endpoint.ts';
import { AudienceTracker } from './audience_tracker.ts';
import { VisitorIdStore } from './visitor_id_store.ts';

/** Measures the audience for those who agreed to it. Nobody waits for it, and it never fails. */
export class AnalyticsService {
  constructor(
    private readonly tracker: AudienceTracker,
    private readonly mayMeasure: () => boolean,
  ) {}

  get isEnabled(): boolean {
    return this.mayMeasure();
  }

  trackEvent(event: AnalyticsEvent): void {
    // Consent is checked at each call, so a changed setting counts from the next event on. The
    // promise is dropped on purpose: callers go on at once.
    if (this.isEnabled) void this.tracker.trackEvent(event);
  }

  /** The app is in use. */
  heartbeat(): void {
    if (this.isEnabled) void this.tracker.ping();
  }
}

export const analyticsServiceProvider = provider((ref) => {
  // Heard all the time, so that a hit finds it ready.
  ref.listen(accountDimensionProvider, () => {});
  const clock = ref.watch(clockProvider);
  const visitorIds = new VisitorIdStore(ref.watch(keyValueStoreProvider), clock);
  const tracker = new AudienceTracker({
    httpClient: ref.watch(httpClientProvider),
    endpoint: ref.watch(audienceEndpointProvider),
    // Passed as functions, so that the tracker can ask for the present values instead of keeping
    // those from when it was built.
    dimensions: () => audienceDimensions(ref.read(accountDimensionProvider)),
    visitorId: () => visitorIds.current(),
    userAgent: () => AppRuntimeInfo.userAgent,
    clock,
  });
  return new AnalyticsService(tracker, () => {
    const { value: settings } = ref.read(appSettingsProvider);
    // Settings without a value yet count as a refusal; after that, both the terms and the
    // measurement must be accepted.
    return settings !== undefined && settings.legalAccepted && settings.audienceMeasurement;
  });
});
