/*
 * Turns a typed playlist address into an offer to use the account in it. `follow` parses the text
 * and keeps the result, `suggestion` holds it back if that account was declined, and each step is
 * reported to analytics.
 */
import { useState } from 'react';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../../core/analytics/analytics_service.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { parseXtreamGetPhpLink, type XtreamSuggestion } from './parse_xtream_link.ts';

/** Offers the account behind the playlist address that somebody types. */
export function useXtreamSuggestion() {
  const providers = useProviders();
  const [parsed, setParsed] = useState<XtreamSuggestion>();
  // Only the latest refusal is kept; declining a second account lets the first be offered again.
  const [declined, setDeclined] = useState<XtreamSuggestion>();
  const report = (action: 'shown' | 'accepted' | 'declined') => {
    const event = new AnalyticsEvent('source', `xtream_suggestion_${action}`);
    providers.read(analyticsServiceProvider).trackEvent(event);
  };
  return {
    suggestion: isSameAccount(parsed, declined) ? undefined : parsed,
    follow: (playlistUrl: string): void => {
      const next = parseXtreamGetPhpLink(playlistUrl);
      // The password grows letter by letter: that is no other suggestion, but the one to use.
      if (next && !isSameAccount(next, parsed)) report('shown');
      setParsed(next);
    },
    // Only reports: using the account is left to the caller.
    accept: () => report('accepted'),
    decline: (): void => {
      report('declined');
      setDeclined(parsed);
    },
  };
}

function isSameAccount(
  one: XtreamSuggestion | undefined,
  other: XtreamSuggestion | undefined,
): boolean {
  // Leaves out the password, so a declined account stays declined while its password is typed on.
  // Two undefined values count as the same.
  return one?.server === other?.server && one?.username === other?.username;
}
