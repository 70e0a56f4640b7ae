/*
 * Ties focus, visibility, input and size events to the player's controls, progress, autoplay
 * streak and fullscreen. All listeners hang on one abort signal, so the returned function removes
 * them together.
 */
import type { PlayerScaffoldState } from './player_scaffold_state.ts';

/** Follows what the viewer does with the window around a player. The answer ends it. */
export function watchViewer(player: PlayerScaffoldState): () => void {
  const { controls, progress, upNext, fullscreen } = player;
  // A hidden page and a lost focus both lead here, so one departure may run it twice.
  const leave = (): void => {
    controls.suppressControls();
    progress.reportProgress();
  };
  const comeBack = (): void => {
    if (!player.isTv) controls.revealControls();
  };
  const changeVisibility = (): void => {
    const isHidden = document.visibilityState === 'hidden';
    if (isHidden) leave();
    else comeBack();
    // Only visibility counts as background; a window that merely loses focus stays in the
    // foreground.
    player.inputs.onBackgroundChanged(isHidden);
  };
  const isThere = (): void => upNext.resetAutoplayStreak();
  const move = ({ movementX, movementY }: PointerEvent): void => {
    // What moves below a resting pointer is no sign of life.
    if (movementX !== 0 || movementY !== 0) isThere();
  };
  const turn = (): void => {
    if (window.innerHeight >= window.innerWidth) fullscreen.releaseForcedPortrait();
  };

  const ending = new AbortController();
  const options = { signal: ending.signal, capture: true };
  // Without capture, since focus and blur of elements inside would otherwise reach the window too.
  window.addEventListener('focus', comeBack, { signal: ending.signal });
  window.addEventListener('blur', leave, { signal: ending.signal });
  document.addEventListener('visibilitychange', changeVisibility, options);
  window.addEventListener('keydown', isThere, options);
  window.addEventListener('pointerdown', isThere, options);
  window.addEventListener('pointermove', move, options);
  window.addEventListener('resize', turn, options);
  return () => ending.abort();
}
