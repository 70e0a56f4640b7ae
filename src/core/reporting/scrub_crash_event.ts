import type { Breadcrumb, BrowserOptions, ErrorEvent, Event } from '@sentry/browser';
import { scrubText, scrubUrlText } from './redaction/scrub_text.ts';
import { scrubMap } from './redaction/scrub_value.ts';

type TransactionEvent = Parameters<NonNullable<BrowserOptions['beforeSendTransaction']>>[0];

const SENSITIVE_HEADER_NAMES = new Set([
  'authorization',
  'cookie',
  'set-cookie',
  'x-api-key',
  'proxy-authorization',
  'x-csrf-token',
  'x-csrftoken',
  'x-xsrf-token',
]);
/** The names with "http." are the service's older ones. */
const URL_KEYS = ['url', 'url.full', 'http.url'];
const DROPPED_KEYS = new Set([
  'http.query',
  'http.fragment',
  'url.query',
  'url.fragment',
  // What was printed, value by value. Only joined, as in the message, can one tell which are secrets.
  'arguments',
]);

/** The last hook before an error leaves the device. It works on the event in place. */
export function scrubCrashEvent(event: ErrorEvent): ErrorEvent {
  scrubEvent(event);
  return event;
}

export function scrubTransaction(event: TransactionEvent): TransactionEvent {
  scrubEvent(event);
  for (const span of event.spans ?? []) {
    if (span.description !== undefined) span.description = scrubText(span.description);
    span.data = scrubData(span.data) as typeof span.data;
  }
  const trace = event.contexts?.trace;
  if (trace?.data) trace.data = scrubData(trace.data);
  return event;
}

export function scrubBreadcrumb(breadcrumb: Breadcrumb): Breadcrumb {
  const { message, data } = breadcrumb;
  return {
    ...breadcrumb,
    ...(message !== undefined && { message: scrubText(message) }),
    data: scrubData(data ?? {}),
  };
}

function scrubEvent(event: Event): void {
  event.tags = scrubTags(event.tags);
  if (event.request) event.request = scrubRequest(event.request);
  event.breadcrumbs = event.breadcrumbs?.map(scrubBreadcrumb);
  delete event.message;
  delete event.logentry;
  for (const exception of event.exception?.values ?? []) {
    if (exception.type !== undefined) exception.type = scrubText(exception.type);
    if (exception.value !== undefined) exception.value = scrubText(exception.value);
  }
  event.fingerprint = event.fingerprint?.map(scrubText);
  delete event.user;
  // The client adds these by itself: what was thrown without being an error, and the route.
  if (event.extra) event.extra = scrubMap(event.extra);
  if (event.transaction !== undefined) event.transaction = scrubText(event.transaction);
}

function scrubTags(tags: Event['tags']): Event['tags'] {
  const entries = Object.entries(tags ?? {});
  if (entries.length === 0) return undefined;
  return Object.fromEntries(entries.map(([key, value]) => [key, scrubText(String(value))]));
}

function scrubRequest({
  method,
  env,
  url,
  headers = {},
}: NonNullable<Event['request']>): Event['request'] {
  const kept = Object.entries(headers).filter(
    ([name]) => !SENSITIVE_HEADER_NAMES.has(name.toLowerCase()),
  );
  return {
    method,
    env,
    url: url === undefined ? undefined : scrubUrlText(url),
    headers: Object.fromEntries(kept.map(([name, value]) => [name, scrubText(value)])),
  };
}

/** What a span or a breadcrumb knows, mostly about a request. */
function scrubData(data: Readonly<Record<string, unknown>>): Record<string, unknown> {
  const kept = Object.fromEntries(Object.entries(data).filter(([key]) => !DROPPED_KEYS.has(key)));
  const scrubbed = scrubMap(kept);
  for (const key of URL_KEYS) {
    const url = kept[key];
    if (typeof url === 'string') scrubbed[key] = scrubUrlText(url);
  }
  return scrubbed;
}
