/*
 * Reduces keyboard events to the few commands of a remote control, by a table that is asked for
 * the key first and then for the code.
 */
import type { Direction } from '../regions/geometry.ts';

export type RemoteKey = Direction | 'next' | 'previous' | 'select' | 'back' | 'menu';

const KEYS: Readonly<Record<string, RemoteKey>> = {
  ArrowUp: 'up',
  ArrowRight: 'right',
  ArrowDown: 'down',
  ArrowLeft: 'left',
  MediaTrackNext: 'next',
  MediaTrackPrevious: 'previous',
  ChannelUp: 'next',
  ChannelDown: 'previous',
  Enter: 'select',
  Select: 'select',
  ' ': 'select',
  GameButtonA: 'select',
  Escape: 'back',
  GoBack: 'back',
  BrowserBack: 'back',
  ContextMenu: 'menu',
};

/** What a key means on a remote control; none for all others and for combinations. */
export function remoteKeyOf(
  event: Pick<KeyboardEvent, 'key' | 'code' | 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey'>,
): RemoteKey | undefined {
  if (event.ctrlKey || event.altKey || event.metaKey) return undefined;
  // Has to precede the check for Shift, which would otherwise discard Shift+Tab.
  if (event.key === 'Tab') return event.shiftKey ? 'previous' : 'next';
  if (event.shiftKey || event.code === 'NumpadEnter') return undefined;
  // The code helps where the key's name is unknown: 'Unidentified' with the code 'Enter' still
  // gives 'select'.
  return KEYS[event.key] ?? KEYS[event.code];
}

export function isDirection(key: RemoteKey | undefined): key is Direction {
  return key === 'up' || key === 'right' || key === 'down' || key === 'left';
}
