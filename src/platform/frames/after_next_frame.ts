import { throwLater } from '../host/throw_later.ts';
import { nextTurn } from './next_turn.ts';
import { isHidden, listenToHiding } from './visibility.ts';

type Work = () => void;

let waiting = new Set<{ readonly work: Work }>();
let running: typeof waiting = new Set();
let stopWaiting: (() => void) | undefined;

/**
 * Runs the work once the next frame is painted, in the order of the calls. While the window is
 * hidden there are no frames: then it runs as soon as the current work is done.
 */
export function afterNextFrame(work: Work): () => void {
  const item = { work };
  waiting.add(item);
  stopWaiting ??= waitForFrame();
  return () => {
    waiting.delete(item);
    running.delete(item);
  };
}

function waitForFrame(): () => void {
  if (isHidden()) {
    void nextTurn().then(runAll);
    return () => {};
  }
  const frame = requestAnimationFrame(() => void nextTurn().then(runAll));
  const stopListening = listenToHiding(runAll);
  return () => {
    cancelAnimationFrame(frame);
    stopListening();
  };
}

function runAll(): void {
  stopWaiting?.();
  stopWaiting = undefined;
  running = waiting;
  waiting = new Set();
  for (const item of running) {
    running.delete(item);
    try {
      item.work();
    } catch (error) {
      // One failing work must not take the others with it.
      throwLater(error);
    }
  }
}
