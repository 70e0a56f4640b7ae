import type { AppNotificationKind } from '../../app/enumerations/app.ts';
import { sourceErrorMessageOrDefault } from '../../app/errors/source_error_message.ts';
import type { OrvyL10n } from '../../app/texts/orvy_l10n.ts';

const SHOWN_MS = 7000;

/** A notice whose texts follow the language in use. One with the same id takes its place. */
export interface SourceErrorNotice {
  readonly id: string;
  readonly kind: AppNotificationKind;
  readonly durationMs: number;
  readonly titleBuilder: (texts: OrvyL10n) => string;
  readonly messageBuilder: (texts: OrvyL10n) => string;
}

export interface UnavailableSource {
  readonly code: string | undefined;
  readonly sourceId: string;
  readonly sourceName: string;
}

/** Tells people that one of their sources can't be used now, and why. */
export function showSourceErrorNotification(
  queue: { show(notice: SourceErrorNotice): void },
  { code, sourceId, sourceName }: UnavailableSource,
): void {
  queue.show({
    id: `source-error:${sourceId}`,
    kind: 'error',
    durationMs: SHOWN_MS,
    titleBuilder: (texts) => texts.otherSourceErrors.sourceUnavailable(sourceName),
    messageBuilder: (texts) => sourceErrorMessageOrDefault(texts, code),
  });
}
