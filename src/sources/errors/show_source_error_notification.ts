/*
 * Queues an error notice of seven seconds for a source, with texts that are built later from the
 * texts passed in.
 */
import { sourceErrorMessageOrDefault } from '../../core/errors/source_error_message.ts';
import type { AppNotificationQueue } from '../../core/notifications/app_notification_queue.ts';

const SHOWN_MS = 7000;

export interface UnavailableSource {
  readonly code: string | undefined;
  readonly sourceId: string;
  readonly sourceName: string;
}

/** Tells people that one of their sources can't be used now, and why. */
export function showSourceErrorNotification(
  queue: Pick<AppNotificationQueue, 'show'>,
  { code, sourceId, sourceName }: UnavailableSource,
): void {
  // The id depends on the source alone, so a second failure of the same source carries the same
  // id, even with another code.
  queue.show({
    id: `source-error:${sourceId}`,
    kind: 'error',
    durationMs: SHOWN_MS,
    titleBuilder: (texts) => texts.otherSourceErrors.sourceUnavailable(sourceName),
    messageBuilder: (texts) => sourceErrorMessageOrDefault(texts, code),
  });
}
