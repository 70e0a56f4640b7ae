const ISO_TIME = /^\d{4}-\d\d-\d\d([T ]\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?)?$/i;

/** The time that an ISO-8601 text names. `Date` alone reads one out of nearly any text with a number. */
export function parseIsoTime(text: string): Date | undefined {
  const time = ISO_TIME.test(text) ? new Date(text) : undefined;
  return time && !Number.isNaN(time.getTime()) ? time : undefined;
}
