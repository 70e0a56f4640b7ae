import type { KeyboardEvent, MouseEvent, ReactNode } from 'react';
import { TvDialogFrame } from '../../orvy_design/dialogs/tv_dialog_frame.tsx';
import { BACK_BUTTON } from '../../orvy_design/shells/desktop/back_navigation_scope.tsx';
import { useAfterNextFrame } from '../../platform/frames/use_after_next_frame.ts';
import { KEEPS_FOCUS } from '../../tv_focus/scope/keeps_focus.ts';
import { useTvFocusScopeData } from '../../tv_focus/scope/use_tv_focus_scope_data.ts';
import type { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';
import { digitOfKey } from './digit_of_key.ts';
import { keyActionOf } from './key_actions.ts';
import styles from './player_key_shortcuts.module.css';
import { useLostFocus } from './use_lost_focus.ts';

export const CONTROLS_REGION = 'tv-player-controls';
/** Marks the controls, whose keys are their own while one of them has the focus. */
export const CONTROLS = { 'data-player-controls': '' };

/** They mean nothing to a button, and are the player's also while one has the focus. */
const PLAYER_KEYS = new Set(['ChannelUp', 'ChannelDown', 'MediaPlayPause']);

interface PlayerKeyShortcutsProps {
  readonly player: PlayerScaffoldState;
  readonly children: ReactNode;
}

/** Has the focus whenever no control has it, and answers to the keys of remotes and keyboards. */
export function PlayerKeyShortcuts({ player, children }: PlayerKeyShortcutsProps) {
  const root = useLostFocus(player);
  const { registry } = useTvFocusScopeData();
  const later = useAfterNextFrame();

  const handleKey = (event: KeyboardEvent): void => {
    if (event.repeat || !isForPlayer(player, event)) return;
    const action = keyActionOf(player, event.nativeEvent);
    action?.run();
    // Once they are drawn.
    if (action?.entersControls && !isInControls(event.target))
      later(() => registry?.bestNode(CONTROLS_REGION)?.focus());
  };
  /** Buttons answer to a click without taking the keys from the player. */
  const keepFocus = (event: MouseEvent): void => {
    if (event.button === BACK_BUTTON) return;
    event.preventDefault();
    if (!root.current?.contains(document.activeElement)) root.current?.focus();
  };
  return (
    <div
      ref={root}
      className={styles.root}
      tabIndex={0}
      {...{ [KEEPS_FOCUS]: '' }}
      onKeyDownCapture={() => player.controls.scheduleControlsAutoHide()}
      onKeyDown={handleKey}
      onMouseDown={keepFocus}
    >
      {player.isTv ? <TvDialogFrame>{children}</TvDialogFrame> : children}
    </div>
  );
}

/** Whether no button and nothing that lies over the picture wants the key. */
function isForPlayer({ view, controls }: PlayerScaffoldState, event: KeyboardEvent): boolean {
  const { key, target, currentTarget, nativeEvent } = event;
  const isDigitOnCard = view.failure !== undefined && digitOfKey(nativeEvent) !== undefined;
  const isPlayerKey = PLAYER_KEYS.has(key) || isDigitOnCard;
  const isOwn =
    target === currentTarget || isSeekBar(target) || (isPlayerKey && !controls.isListOpen);
  // The way to other channels leads past one that fails.
  if (view.failure) return view.request.isLive && isOwn;
  return isOwn || (!isInControls(target) && !controls.arePinned);
}

/** It takes the arrows alone, and can't be pressed. */
function isSeekBar(target: EventTarget): boolean {
  return target instanceof Element && target.matches('[role="slider"]');
}

function isInControls(target: EventTarget): boolean {
  return target instanceof Element && target.closest('[data-player-controls]') !== null;
}
