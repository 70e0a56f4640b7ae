import type { HostHttp } from '../../platform/host/http.ts';
import { dropBody } from '../../platform/http/read_body.ts';
import type { Clock } from '../environment/clock.ts';
import type { AnalyticsEvent } from './analytics_event.ts';

const SITE_ID = '1';
const REQUEST_LIMIT_MS = 5_000;
const LIMITS = {
  connectMs: REQUEST_LIMIT_MS,
  headMs: REQUEST_LIMIT_MS,
  chunkMs: REQUEST_LIMIT_MS,
  totalMs: REQUEST_LIMIT_MS,
};

type Parameters = Readonly<Record<string, string>>;

export interface AudienceTrackerOptions {
  readonly httpClient: HostHttp;
  /** The measurement server's address for hits; without one nothing is sent. */
  readonly endpoint: string | undefined;
  readonly dimensions: () => ReadonlyMap<number, string>;
  readonly visitorId: () => Promise<string>;
  readonly userAgent: () => string | undefined;
  readonly clock: Clock;
}

/** Sends hits in the form of the Matomo HTTP Tracking API. One that does not arrive is not missed. */
export class AudienceTracker {
  constructor(private readonly options: AudienceTrackerOptions) {}

  trackEvent({ category, action, name, value }: AnalyticsEvent): Promise<void> {
    return this.send({
      e_c: category,
      e_a: action,
      ...(name !== undefined && { e_n: name }),
      ...(value !== undefined && { e_v: String(value) }),
    });
  }

  ping(): Promise<void> {
    return this.send({ ping: '1' });
  }

  async send(parameters: Parameters): Promise<void> {
    const { endpoint, httpClient } = this.options;
    if (endpoint === undefined) return;
    try {
      const query = await this.query(parameters);
      await dropBody(await httpClient.send({ url: `${endpoint}?${query}`, limits: LIMITS }));
    } catch {
      // Measuring must never disturb what is measured.
    }
  }

  private async query(parameters: Parameters): Promise<string> {
    const { dimensions, visitorId, userAgent, clock } = this.options;
    const query = new URLSearchParams({ idsite: SITE_ID, rec: '1', apiv: '1', ...parameters });
    query.append('_id', await visitorId());
    for (const [number, text] of [...dimensions()].toSorted(([a], [b]) => a - b)) {
      if (text !== '') query.append(`dimension${number}`, text);
    }
    // In microseconds: no cache on the way has seen such an address.
    query.append('rand', String(clock().getTime() * 1000));
    const agent = userAgent();
    if (agent !== undefined) query.append('ua', agent);
    return query.toString();
  }
}
