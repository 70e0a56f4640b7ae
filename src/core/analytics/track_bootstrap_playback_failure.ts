/*
 * Turns an error from starting a playback into one `playback` / `fail` event, named after a short
 * code, and hands it to the analytics service without waiting.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import { OrvyApiException } from '../backend/orvy_api_exception.ts';
import { PlaybackConflictException } from '../errors/value_validation_errors.ts';
import { AnalyticsEvent } from './analytics_event.ts';
import { analyticsServiceProvider } from './analytics_service.ts';

/** A playback could not be started, before any player opened. */
export function trackBootstrapPlaybackFailure(providers: Reader, error: unknown): void {
  const event = new AnalyticsEvent('playback', 'fail', `bootstrap:${codeOf(error)}`);
  providers.read(analyticsServiceProvider).trackEvent(event);
}

/**
 * Only codes are reported, not messages: a conflict gives `bootstrap:PLAYBACK_CONFLICT`, and a
 * thrown value of another kind `bootstrap:UNKNOWN`.
 */
function codeOf(error: unknown): string {
  if (error instanceof PlaybackConflictException) return 'PLAYBACK_CONFLICT';
  return error instanceof OrvyApiException ? error.code : 'UNKNOWN';
}
