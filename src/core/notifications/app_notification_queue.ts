/*
 * Keeps the notices on show and takes each away when its time is up. show puts a notice in front,
 * cuts the list to its limit and starts a timer that calls dismiss; callers may dismiss earlier
 * themselves. State and timers are tied by the notice's id, so showing an id again replaces both.
 */
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';
import { timerProvider } from '../environment/timer.ts';
import type { OrvyL10n } from '../texts/orvy_l10n.ts';

export const AppNotificationKind = enumeration('AppNotificationKind', [
  'info',
  'success',
  'warning',
  'error',
  /** Something that still goes on. */
  'activity',
]);
export type AppNotificationKind = ValueOf<typeof AppNotificationKind>;

const MOST_SHOWN = 4;
const SHOWN_MS = 4000;

/** A card that tells people something for a while, above whatever they do. */
export interface AppNotification {
  /** One with the same id takes its place. */
  readonly id: string;
  readonly kind: AppNotificationKind;
  readonly title?: string;
  readonly message?: string;
  /** Texts that follow the language in use. */
  readonly titleBuilder?: (texts: OrvyL10n) => string;
  readonly messageBuilder?: (texts: OrvyL10n) => string;
}

export const AppNotification = {
  // A builder wins over the fixed text; with neither, the title is ''.
  titleOf: ({ titleBuilder, title = '' }: AppNotification, texts: OrvyL10n): string =>
    titleBuilder?.(texts) ?? title,
  messageOf: ({ messageBuilder, message = '' }: AppNotification, texts: OrvyL10n): string =>
    messageBuilder?.(texts) ?? message,
};

/** The notices that are shown, newest first. */
export class AppNotificationQueue extends Notifier<readonly AppNotification[]> {
  /**
   * By id, the function that cancels the notice's timer.
   */
  private readonly dismissals = new Map<string, () => void>();

  build(): readonly AppNotification[] {
    return [];
  }

  show({
    durationMs = SHOWN_MS,
    ...notice
  }: AppNotification & { readonly durationMs?: number }): void {
    const { id } = notice;
    // Without this the timer of the replaced notice would take the new one away too early.
    this.dismissals.get(id)?.();
    // A notice cut off here keeps its timer, which later finds nothing to remove from the list and
    // clears its own entry.
    this.state = [notice, ...this.without(id)].slice(0, MOST_SHOWN);
    const startTimer = this.ref.read(timerProvider);
    this.dismissals.set(
      id,
      startTimer(durationMs, () => this.dismiss(id)),
    );
  }

  dismiss(id: string): void {
    // Stops the timer when a notice is dismissed early; otherwise it could end a later notice with
    // the same id.
    this.dismissals.get(id)?.();
    this.dismissals.delete(id);
    this.state = this.without(id);
  }

  private without(id: string): AppNotification[] {
    return this.state.filter((notice) => notice.id !== id);
  }
}

export const appNotificationsProvider = notifierProvider(AppNotificationQueue);
