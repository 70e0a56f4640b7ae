/*
 * Turns a key press into something the player does, with one table of actions for films and one
 * for live channels. `keyActionOf` chooses the table, looks the key up and hands back the function
 * without running it, so the caller decides when it runs and whether the focus then moves to the
 * controls. An action that a table leaves out makes its key do nothing or fall back on another
 * action.
 */
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { digitOfKey } from './digit_of_key.ts';

const SKIP_SECONDS = 10;

/** What keys do while no control has the focus. */
interface KeyActions {
  readonly left: () => void;
  readonly right: () => void;
  readonly select?: (() => void) | undefined;
  readonly reveal: () => void;
  readonly playPause?: () => void;
  readonly up?: () => void;
  readonly down?: () => void;
  readonly channelPicker?: () => void;
  readonly digit?: (digit: number) => void;
}

/** What a key does, and whether the viewer then wants to choose among the controls. */
interface KeyAction {
  readonly run: () => void;
  readonly entersControls: boolean;
}

export function keyActionOf(
  player: PlayerScaffoldState,
  event: KeyboardEvent,
): KeyAction | undefined {
  if (event.ctrlKey || event.altKey || event.metaKey) return undefined;
  const { isTv, request, view } = player;
  const all = request.isLive ? liveActions(player) : filmActions(player);
  // While it opens, a TV shows only the way out: who presses OK again doesn't mean that.
  const actions = isTv && view.isOpening ? { ...all, select: undefined } : all;
  const run = actionFor(event, actions);
  // Compared by identity, so a table has to use the very same function wherever a key should enter
  // the controls. On a live channel an arrow that falls back on `reveal` therefore enters them
  // too.
  return run && { run, entersControls: run === actions.select || run === actions.reveal };
}

function actionFor(event: KeyboardEvent, actions: KeyActions): (() => void) | undefined {
  switch (event.key) {
    case 'ArrowLeft':
      return actions.left;
    case 'ArrowRight':
      return actions.right;
    case 'Select':
    case 'Enter':
    case ' ':
      return actions.select;
    case 'MediaPlayPause':
      // Live channels have no `playPause`, so there the key shows the controls.
      return actions.playPause ?? actions.select;
    case 'ArrowUp':
      return actions.up ?? actions.reveal;
    case 'ArrowDown':
      return actions.down ?? actions.reveal;
    case 'ChannelUp':
      // Unlike the arrow, this has no fallback: during a film the key does nothing.
      return actions.up;
    case 'ChannelDown':
      return actions.down;
    case 'g':
    case 'G':
      return actions.channelPicker;
    default: {
      const digit = digitOfKey(event);
      // Without a `digit` action, as with films, the key stays unanswered.
      return digit === undefined ? undefined : actions.digit && (() => actions.digit?.(digit));
    }
  }
}

function filmActions({ transport, controls }: PlayerScaffoldState): KeyActions {
  const reveal = (): void => controls.revealControls();
  const playPause = (): void => {
    transport.togglePlayPause();
    reveal();
  };
  return {
    left: () => transport.skipBy(-SKIP_SECONDS),
    right: () => transport.skipBy(SKIP_SECONDS),
    select: playPause,
    reveal,
    playPause,
  };
}

function liveActions(player: PlayerScaffoldState): KeyActions {
  const { channels, channelNumber, controls, inputs } = player;
  const reveal = (): void => controls.revealControls();
  const channelPicker = inputs.livePicker && (() => void channels.openLivePicker());
  const { onLeftOfChannel } = inputs;
  // With a picker alone, left opens it and right shows the controls. With `onLeftOfChannel` as
  // well, left goes there and the picker moves to the right.
  return {
    left: onLeftOfChannel ?? channelPicker ?? reveal,
    right: (onLeftOfChannel && channelPicker) ?? reveal,
    select: reveal,
    reveal,
    up: () => void channels.zapAdjacentChannel(1),
    down: () => void channels.zapAdjacentChannel(-1),
    channelPicker,
    digit: (digit) => channelNumber.enterChannelDigit(digit),
  };
}
