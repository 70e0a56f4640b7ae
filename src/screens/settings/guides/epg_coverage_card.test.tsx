/*
 * Renders the coverage card in two languages and compares all of its text, for measured and for
 * unmeasured coverage. Locale and clock are overridden in a fresh container per case, so neither
 * the machine's language nor its time affects the outcome.
 */
import { expect, test } from 'vitest';
import { clockProvider } from '../../../core/environment/clock.ts';
import { uiLocaleProvider } from '../../../core/texts/app_locale.ts';
import type { OrvyLocale } from '../../../core/texts/orvy_locale.ts';
import type { EpgMatchStats } from '../../../live/epg/matching/epg_match_stats.ts';
import { overrideValue, ProviderContainer } from '../../../platform/providers/providers.ts';
import { ProviderScope } from '../../../platform/providers/react.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { EpgCoverageCard } from './epg_coverage_card.tsx';

const { host, render } = testRoot();

const now = new Date('2026-03-05T20:00:00Z');
/**
 * 8120 of 9000 is about 0.902, which reads as 90 percent. The match lies 300,000 ms before the
 * fixed time, hence the five minutes in the expected texts.
 */
const stats: EpgMatchStats = {
  totalChannels: 9000,
  matchedChannels: 8120,
  perGuide: new Map(),
  matchedAt: new Date(now.getTime() - 300_000),
};

// The texts of neighbouring elements run together, since textContent puts nothing between them.
test.each<[OrvyLocale, EpgMatchStats | undefined, string]>([
  ['en', stats, '90%8,120 of 9,000 channels have a guideAs of 5 minutes ago'],
  ['fr', stats, '90 %8 120 chaînes sur 9 000 ont un guideMesuré il y a 5 minutes'],
  // As after a start, when the channels have yet to be counted.
  ['en', { ...stats, totalChannels: 0 }, 'Coverage not measured yet.'],
  ['fr', undefined, 'Couverture pas encore mesurée.'],
])('in %s, %o reads "%s"', (locale, shown, text) => {
  const container = new ProviderContainer({
    overrides: [overrideValue(uiLocaleProvider, locale), overrideValue(clockProvider, () => now)],
  });
  render(
    <ProviderScope container={container}>
      <EpgCoverageCard stats={shown} />
    </ProviderScope>,
  );
  // Number formats use special spaces, in French between the digits and before the percent sign.
  // They are turned into plain ones, so the expected texts can be typed normally.
  expect(host.textContent?.replaceAll(/\s/g, ' ')).toBe(text);
});
