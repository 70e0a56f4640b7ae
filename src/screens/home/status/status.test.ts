/*
 * Checks two rules behind the banners: how source problems are summed up and where they lead, and
 * when a session counts as offline. Both run without drawing anything, the first as a plain
 * function and the second through a provider container.
 */
import { expect, test } from 'vitest';
import {
  type AccountSession,
  signedInSessionProvider,
} from '../../../core/session/account_session.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import {
  AsyncValue,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { homeOfflineSessionProvider } from './home_session.ts';
import { summarizeSourceIssues } from './source_issue_summary.ts';

/**
 * The space in the id is there to show the encoding: the route must end in "s%201".
 */
const unreadable = sourceOf('s 1', { name: 'Salon', indexState: 'error' });

// Covers no source, one source in three states and several. The last case repeats the same record
// three times and still expects 3, since records are counted and not compared.
test.each<[readonly SourceRecord[], string | undefined, string | undefined]>([
  [[], undefined, undefined],
  [[unreadable], '\u2068Salon\u2069 · Lecture impossible', '/settings/sources/s%201'],
  [
    [{ ...unreadable, indexState: 'empty' }],
    '\u2068Salon\u2069 · Rien à lire',
    '/settings/sources/s%201',
  ],
  [
    [{ ...unreadable, lastIndexError: 'NOT_FOUND' }],
    "\u2068Salon\u2069 · Rien n'a été trouvé à cette adresse. Vérifie l'URL du serveur.",
    '/settings/sources/s%201',
  ],
  [[unreadable, unreadable, unreadable], '3 sources à vérifier', '/settings/sources'],
])(
  '%# sources with a problem are summed up and lead to where it can be seen',
  (sources, label, route) => {
    // With no sources there is no summary, and the optional chaining turns that into two undefined
    // values to compare.
    const summary = summarizeSourceIssues(lookupOrvyL10n('fr'), sources);
    expect([summary?.label, summary?.route]).toEqual([label, route]);
  },
);

// The two signed-in cases are both offline and differ in restoredFromDevice, which alone makes the
// first one false.
test.each<[string, AccountSession | undefined, boolean]>([
  ['a guest', undefined, false],
  [
    'a session that was just restored',
    sessionOf('a', { offline: true, restoredFromDevice: true }),
    false,
  ],
  ['a session whose backend is away', sessionOf('a', { offline: true }), true],
])('%s is offline: %#', (_who, session, isOffline) => {
  // The session is put in as data that has already arrived, so the guest is a finished answer of
  // undefined and not a pending one.
  const providers = new ProviderContainer({
    overrides: [overrideValue(signedInSessionProvider, AsyncValue.data(session))],
  });
  expect(providers.read(homeOfflineSessionProvider)).toBe(isOffline);
});
