/*
 * Checks in a real browser that the session's notice keeps clear of the player's failure card. It
 * renders the player's layout and SessionLayers together, brings up a failure, works the buttons
 * by keyboard and then compares the measured boxes.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { PlayerLayout } from '../../../player/layout/player_layout.tsx';
import { PlayerStage, requestFor } from '../../../player/testing/player_stage.ts';
import type { TvSession } from '../session/tv_session.ts';
import { SessionLayers } from './session_layers.tsx';

const { render } = testRoot();

test('while the next episode is looked for after a failure, nothing lies on the buttons', async () => {
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7' };
  const stage = new PlayerStage(requestFor('1.mkv', { identity }), {
    surface: 'tv',
    interfaceLanguage: 'fr',
    findsEpisodesLate: true,
    // Never settles, so the search for the next episode stays busy and its notice stays up while
    // it is measured.
    onNextEpisode: () => new Promise(() => undefined),
    onTryAnotherSource: async () => undefined,
  });
  const { player } = stage;
  // Holds just the parts of a session that SessionLayers reads here.
  const session = {
    order: { words: { episodeLoading: "Chargement de l'épisode…" } },
    view: { hasEnded: false, isLeaving: false },
  } as unknown as TvSession;
  render(
    onPage(
      <>
        <PlayerLayout player={player} inputs={player.inputs} />
        <SessionLayers session={session} view={session.view} player={player} />
      </>,
      { surface: 'tv' },
    ),
  );
  // The longest text of all.
  player.failures.yieldToOtherDevice();
  // The keys below count their steps from this button, so the focus has to be there first.
  await expect.element(page.getByRole('button', { name: 'Réessayer' })).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  // `element()` throws when nothing matches, so this also proves that the notice came up.
  const notice = page.getByRole('status').element().getBoundingClientRect();
  const close = page.getByRole('button', { name: 'Fermer' }).element().getBoundingClientRect();
  // Below the last button, yet still wholly inside the window.
  expect(notice.top).toBeGreaterThanOrEqual(close.bottom);
  expect(notice.bottom).toBeLessThan(window.innerHeight);
  player.dispose();
});
