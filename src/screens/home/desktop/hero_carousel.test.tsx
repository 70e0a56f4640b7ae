/*
 * Checks in a real browser that the carousel's turn is suspended under the pointer and resumes
 * with the time it had left. Timers are faked and moved by hand, while the pointer is moved by
 * real hover and click events. The shown title is read from the element marked aria-current.
 */
import { useState } from 'react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { titleLogoProvider } from '../../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { asyncProvider, overrideFamily } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { HeroCarousel } from './hero_carousel.tsx';

const { host, render } = testRoot();

const items = ['Lamp', 'Harbour', 'Meadow'].map((title): TmdbListItem => ({
  key: title,
  title,
  overview: '',
  provider: 'tmdb',
  mediaType: 'movie',
  genreIds: [],
}));

it('stands still under the pointer, and then goes on from there', async () => {
  // performance is faked along with the timers, because the carousel measures by performance.now
  // and both clocks have to move together.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  // Answers the logo lookup with nothing for each title, so the test needs no network.
  const noLogo = overrideFamily(titleLogoProvider, () => asyncProvider(() => undefined));
  render(onPage(<Hero />, { surface: 'desktop', overrides: [noLogo] }));
  const shown = () => host.querySelector('[aria-current=true]')?.getAttribute('aria-label');
  await expect.poll(shown).toBe('Lamp');

  // Uses up part of the turn before the pointer arrives. The 20 seconds that follow under the
  // pointer must not count.
  vi.advanceTimersByTime(4500);
  await userEvent.hover(page.getByText('Play'));
  vi.advanceTimersByTime(20_000);
  expect(shown()).toBe('Lamp');
  // A click must not leave the focus there, or nothing would ever move again.
  await userEvent.click(page.getByText('Play'));
  await userEvent.hover(page.getByText('Rails'));
  // 4500 before the hover and 4400 after make 8900, still short of a turn. The 200 below make
  // 9100, which has to be past its end. Had the turn begun anew, Harbour would not show yet.
  vi.advanceTimersByTime(4400);
  expect(shown()).toBe('Lamp');
  vi.advanceTimersByTime(200);
  await expect.poll(shown).toBe('Harbour');
});

/**
 * The carousel keeps no index itself, so this holds it. The paragraph gives the pointer a place
 * outside the stage to go to.
 */
function Hero() {
  const [index, setIndex] = useState(0);
  return (
    <>
      <div style={{ height: 400 }}>
        <HeroCarousel
          {...{ items, index }}
          onIndexChanged={setIndex}
          isPaused={false}
          onOpen={() => {}}
        >
          <button type="button">Play</button>
        </HeroCarousel>
      </div>
      <p>Rails</p>
    </>
  );
}
