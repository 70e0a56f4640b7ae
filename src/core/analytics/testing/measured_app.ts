/*
 * Builds a provider container on a backend world, with a clock set by hand and a measurement
 * server that records hits. Tests act through `providers`, move the time with `pass` and read what
 * arrived with `hits`. Since hits are sent without anybody waiting for them, `hits` sends a marker
 * event of its own and waits until that one has arrived. `close` has to be called at the end, as
 * two servers' worth of state is held open.
 */
import { vi } from 'vitest';
import { type ReceivedRequest, StandInServer } from '../../../../test/world/stand_in_server.ts';
import { accountBootstrapProvider } from '../../../account/auth/account_bootstrap.ts';
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { accountDevicesBucketProvider } from '../../../account/auth/devices_bucket.ts';
import type { AccountBootstrap } from '../../../account/auth/read_account_bootstrap.ts';
import type { HttpResponse, HostHttp } from '../../../platform/host/http.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  provider,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { httpClientProvider } from '../../backend/http_client.ts';
import { type BackendWorld, createBackendWorld } from '../../backend/testing/backend_world.ts';
import { clockProvider } from '../../environment/clock.ts';
import { hostProvider } from '../../environment/host_provider.ts';
import { type AccountSession, signedInSessionProvider } from '../../session/account_session.ts';
import { appSettingsProvider } from '../../settings/app_settings_notifier.ts';
import { AnalyticsEvent } from '../analytics_event.ts';
import { analyticsServiceProvider } from '../analytics_service.ts';
import { audienceDevicesProvider } from '../audience_dimensions.ts';
import { audienceEndpointProvider } from '../audience_endpoint.ts';

/**
 * Serves as category and action of the marker event, so a test's own events must not use it as
 * their category.
 */
const MARKER = 'marker';

export interface MeasuredAppOptions {
  readonly legalAccepted?: boolean;
  readonly audienceMeasurement?: boolean;
  /**
   * Left out, the app runs as a guest.
   */
  readonly session?: AccountSession;
  readonly bootstrap?: Pick<AccountBootstrap, 'user' | 'recentDeviceCount'>;
}

export interface MeasuredApp {
  readonly providers: ProviderContainer;
  readonly world: BackendWorld;
  readonly measurement: StandInServer;
  pass(seconds: number): void;
  /** The queries of all hits so far. */
  hits(): Promise<URLSearchParams[]>;
  close(): Promise<void>;
}

/** An app whose hits arrive at a server on loopback. Unless told otherwise a guest uses it who agreed. */
export async function startMeasuredApp(options: MeasuredAppOptions = {}): Promise<MeasuredApp> {
  const { legalAccepted = true, audienceMeasurement = true, session, bootstrap } = options;
  const world = await createBackendWorld();
  const { host } = world;
  const measurement = (await StandInServer.start()).serve('/matomo.php', { status: 204 });
  let now = new Date('2026-12-24T20:00:00Z');
  // Each request made through the overridden client leaves its promise here, so that `hits` can
  // wait for those still under way.
  const answers: Promise<HttpResponse>[] = [];
  const sentMarkers = () => measurement.requests.filter(isMarker).length;
  const http: HostHttp = {
    send(request, signal) {
      // The caller gets the same promise that is kept, so it meets a failure just as it would
      // without the wrapper.
      const answer = host.http.send(request, signal);
      answers.push(answer);
      return answer;
    },
  };

  // Both session providers get the same session, so the account and the core code agree on who is
  // signed in. The devices bucket is wired to the account's own provider, and is thus worked out
  // from `bootstrap` and not set directly. A bootstrap that is given gets empty profiles, settings
  // and sources; one left out stays undefined.
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      overrideValue(clockProvider, () => now),
      overrideValue(httpClientProvider, http),
      overrideValue(audienceEndpointProvider, `${measurement.origin}/matomo.php`),
      override(
        signedInSessionProvider,
        asyncProvider<AccountSession | undefined>(() => session),
      ),
      override(
        audienceDevicesProvider,
        provider((ref) => ref.watch(accountDevicesBucketProvider)),
      ),
      override(
        accountSessionProvider,
        asyncProvider<AccountSession | undefined>(() => session),
      ),
      override(
        accountBootstrapProvider,
        asyncProvider<AccountBootstrap | undefined>(
          () => bootstrap && { profiles: [], accountSettings: {}, sources: [], ...bootstrap },
        ),
      ),
    ],
  });
  const settings = providers.read(appSettingsProvider.notifier);
  const agree = (legal: boolean, measure: boolean) =>
    settings.save({ legalAccepted: legal, audienceMeasurement: measure }, { pushRemote: false });
  // Awaited, so the choice is stored before a test can track anything.
  await agree(legalAccepted, audienceMeasurement);

  return {
    providers,
    world,
    measurement,
    // Moves only the clock that providers read. Timers run on in real time, so nothing that waits
    // for a timeout wakes up.
    pass(seconds) {
      now = new Date(now.getTime() + seconds * 1000);
    },
    // Leaves both settings switched on, since the marker has to get through even where a test
    // refused measuring. A test that goes on after this call has to refuse again.
    async hits() {
      // Nobody can wait for a hit that must not come, but for one that was sent after it.
      await agree(true, true);
      // Markers of earlier calls stay in the list, so one more than before is awaited, not just
      // one.
      const before = sentMarkers();
      providers.read(analyticsServiceProvider).trackEvent(new AnalyticsEvent(MARKER, MARKER));
      await vi.waitUntil(() => sentMarkers() > before);
      // An earlier hit may still be under way when the marker arrives. Failed requests are waited
      // for too, without throwing.
      await Promise.allSettled(answers);
      return measurement.requests.filter((request) => !isMarker(request)).map(({ query }) => query);
    },
    // The container goes first, while the servers that its code talks to are still there.
    async close() {
      providers.dispose();
      await measurement.close();
      await world.end();
    },
  };
}

/**
 * A ping has no `e_c` at all, gives null here and so counts as a real hit.
 */
function isMarker({ query }: ReceivedRequest): boolean {
  return query.get('e_c') === MARKER;
}
