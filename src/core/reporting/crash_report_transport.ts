/*
 * Lets the crash client send through the host's HTTP: the client hands over a finished body, this
 * posts it and returns the status with the two headers that tell the client when to hold off. The
 * client is imported as types only and createTransport is passed in, so loading this module does
 * not load the client.
 */
import type { HostHttp } from '../../platform/host/http.ts';
import type * as CrashClient from './crash_client.ts';

type Transport = ReturnType<typeof CrashClient.createTransport>;
type TransportOptions = Parameters<typeof CrashClient.createTransport>[0] & {
  readonly url: string;
  readonly headers?: Readonly<Record<string, string>>;
};

const LIMITS = { connectMs: 10_000, headMs: 20_000, chunkMs: 10_000, totalMs: 60_000 };

/** Sends reports through the host: the page itself may speak to nobody else. */
export function crashReportTransport(
  http: HostHttp,
  createTransport: typeof CrashClient.createTransport,
): (options: TransportOptions) => Transport {
  return (options) =>
    createTransport(options, async ({ body }) => {
      const {
        status,
        headers,
        body: answer,
      } = await http.send({
        method: 'POST',
        url: options.url,
        headers: options.headers,
        body,
        limits: LIMITS,
      });
      // Status and headers suffice, so the unread body is ended here.
      await answer.cancel();
      return {
        statusCode: status,
        headers: {
          'x-sentry-rate-limits': headers['x-sentry-rate-limits'] ?? null,
          'retry-after': headers['retry-after'] ?? null,
        },
      };
    });
}
