/*
 * Drives the player's tap surface in a real browser page, from raw input events to what the player
 * does about them. `play` builds a stage, draws the layout over it and starts the playback, so it
 * has to run before a test touches `stage`, and the cleanup disposes that same stage. Swipes are
 * pointer events made by hand with time stamps of their own, clicks run on the stage's clock
 * together with faked timeouts, and the pinch goes through commands to the browser itself.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { sendToBrowser } from '../../platform/testing/send_to_browser.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PlayerLayout } from '../layout/player_layout.tsx';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';
import { channelFor, PlayerStage, requestFor } from '../testing/player_stage.ts';

const { render } = testRoot();
let stage: PlayerStage;

// The browser captures no finger that it hasn't seen.
beforeEach(() => void vi.spyOn(Element.prototype, 'setPointerCapture').mockReturnValue());

// The timers are put back here as well, because a test that fails inside `clickAfter` doesn't
// reach its own reset.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  stage.player.dispose();
});

async function play(request: PlaybackRequest, changes: Partial<PlayerInputs> = {}): Promise<void> {
  stage = new PlayerStage(request, changes);
  const { player } = stage;
  render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface: 'desktop' }));
  await stage.play();
}

interface Swipe {
  /** Where the finger is, step by step. */
  readonly x: readonly number[];
  readonly y: readonly number[];
  /** How far beside it a second finger goes the same way. */
  readonly second?: number;
  readonly button?: number;
  /** It began on a control, which a mouse can leave. */
  readonly isFromElsewhere?: boolean;
}

/**
 * Sends a press, a move for each further step and a release, all without a pause. Every event goes
 * to the element under the first point, even when the path leaves it, much as a captured pointer
 * would behave.
 */
function swipe({ x, y, second, button = 0, isFromElsewhere = false }: Swipe): void {
  const target = document.elementFromPoint(x[0]!, y[0]!)!;
  const send = (type: string, step: number, buttons = 1) => {
    for (const beside of second === undefined ? [0] : [0, second]) {
      // With `second` at 90 the other finger is pointer 91 and not primary, so its press makes the
      // surface drop the drag that the first one began.
      const finger = { pointerId: 1 + beside, isPrimary: beside === 0, button, buttons };
      const place = { clientX: x[step]! + beside, clientY: y[step]! };
      // Steps are 20 ms apart by their stamps, so `up` covers 60 px in each of them.
      const event = new PointerEvent(type, { ...finger, ...place, bubbles: true });
      // As quick as a finger, however busy the machine is.
      Object.defineProperty(event, 'timeStamp', { value: 1000 + step * 20 });
      target.dispatchEvent(event);
    }
  };
  // The surface keeps its last drag after a release. This move without a held button clears it;
  // otherwise the moves that follow would lengthen the drag of the swipe before.
  if (isFromElsewhere) send('pointermove', 0, 0);
  else send('pointerdown', 0);
  for (let step = 1; step < x.length; step++) send('pointermove', step);
  send('pointerup', x.length - 1);
}

const up: Swipe = { x: [400, 400, 400], y: [480, 420, 360] };

test('a channel changes by a swipe up or down only', async () => {
  const adjacentLiveChannel = vi.fn<NonNullable<PlayerInputs['adjacentLiveChannel']>>(
    async () => undefined,
  );
  const livePicker = vi.fn<NonNullable<PlayerInputs['livePicker']>>(async () => undefined);
  await play(channelFor('a.ts'), { adjacentLiveChannel, livePicker });
  // Gives the second argument of the last call, the direction. The mock is cleared first, so a
  // swipe that does nothing yields undefined and not the answer to an earlier one.
  const directionOf = async (each: Swipe) => {
    adjacentLiveChannel.mockClear();
    swipe(each);
    await stage.settle();
    return adjacentLiveChannel.mock.lastCall?.[1];
  };
  expect(await directionOf(up)).toBe(1);
  expect(await directionOf({ ...up, y: up.y.toReversed() })).toBe(-1);
  // The thumb goes 200 px across and 80 down, so it isn't vertical, and the 10 px of the moving
  // mouse stay within the 12 px of a tap. The pull from the edge ends 200 px lower and just 65 px
  // across, so its two end points alone would make it look like a swipe down.
  const others: Readonly<Record<string, Swipe>> = {
    'sideways with a thumb that bends': { x: [200, 300, 400], y: [300, 320, 380] },
    'a click while the mouse moves': { x: [400, 400], y: [300, 310] },
    'a press on a control that ends over the picture': { ...up, isFromElsewhere: true },
    'two fingers': { ...up, second: 90 },
    'another button of the mouse': { ...up, button: 2 },
    'a pull from the edge that ends downwards': { x: [5, 60, 70, 70], y: [100, 110, 200, 300] },
  };
  // Soft checks let the remaining cases run after one has failed, each reported under its name.
  for (const [name, each] of Object.entries(others)) {
    expect.soft(await directionOf(each), name).toBeUndefined();
  }
  expect(livePicker).toHaveBeenCalledOnce();
});

test('a channel that is just opening gives way to the next one, also where its loader is', async () => {
  const adjacentLiveChannel = async () => channelFor('b.ts');
  await play(channelFor('a.ts'), { adjacentLiveChannel });
  // Not awaited, since the loader has to be on the screen while the swipe happens.
  void stage.player.openPlayback();
  stage.player.controls.revealControls();
  const loader = await page.getByRole('progressbar').findElement();
  const { x, y, width, height } = loader.getBoundingClientRect();
  // Both are the centre of the loader, so the swipe begins on whatever lies there and not on bare
  // picture.
  const [middle, top] = [x + width / 2, y + height / 2];
  swipe({ x: [middle, middle, middle], y: [top, top - 60, top - 120] });
  await stage.settle();
  expect(stage.opened.at(-1)).toBe('b.ts');
});

test('a click beside the middle of a film means what the controls were as it came', async () => {
  await play(requestFor('a.mkv'));
  const { player } = stage;
  // Passes the delay on the stage's clock, clicks left of the middle and waits out the 300 ms in
  // which a second tap could follow. The timeouts are faked before the click, because the surface
  // starts its own timer while handling it.
  const clickAfter = async (delayMs: number): Promise<boolean> => {
    await stage.time.pass(delayMs);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const surface = document.elementFromPoint(100, 270)!;
    const click = new MouseEvent('click', { clientX: 100, clientY: 270, bubbles: true });
    // A click made by a script has null here, which the surface takes for a screen reader's. Any
    // object makes it count as one from a device.
    Object.defineProperty(click, 'sourceCapabilities', { value: { firesTouchEvents: false } });
    surface.dispatchEvent(click);
    // As long as a second one may follow.
    await Promise.all([stage.time.pass(300), vi.advanceTimersByTimeAsync(300)]);
    vi.useRealTimers();
    return player.view.areControlsShown;
  };
  player.controls.revealControls();
  // So soon after the reveal the controls still count as held, and a single click leaves them as
  // they are.
  expect(await clickAfter(200)).toBe(true);
  expect(await clickAfter(500)).toBe(false);
  expect(await clickAfter(500)).toBe(true);
  // They would have gone by themselves meanwhile.
  expect(await clickAfter(2800)).toBe(false);
});

test('controls that a screen reader asks for stay until something is pressed', async () => {
  await play(requestFor('a.mkv'));
  const areShownAfter = async (delayMs: number): Promise<boolean> => {
    await stage.time.pass(delayMs);
    return stage.player.view.areControlsShown;
  };
  expect(await areShownAfter(3000)).toBe(false);
  // No device sends this click, as it is with theirs.
  const press = async (name: string) =>
    ((await page.getByRole('button', { name }).findElement()) as HTMLElement).click();
  // The picture itself is the button with the film's title as its name.
  await press('a.mkv');
  expect(await areShownAfter(10_000)).toBe(true);
  await press('Pause');
  expect(await areShownAfter(3000)).toBe(false);
});

test('a film that begins on an enlarged page is made small again by two fingers', async () => {
  const enlarge = (pageScaleFactor: number) =>
    sendToBrowser('Emulation.setPageScaleFactor', { pageScaleFactor });
  // Tests run in a frame, while the scale belongs to the page around it.
  const scale = () => window.top?.visualViewport?.scale;
  await play(requestFor('a.mkv'));
  // Registered before the page is enlarged, so that a failing check can't leave the next test with
  // a page at double size.
  onTestFinished(() => void enlarge(1));
  await enlarge(2);
  await expect.poll(scale).toBe(2);
  const touch = (type: string, ...places: readonly number[]) =>
    sendToBrowser('Input.dispatchTouchEvent', {
      type,
      touchPoints: places.map((x, id) => ({ x, y: 100, id })),
    });
  await touch('touchStart', 50, 350);
  // The fingers start 300 px apart, at 50 and 350, and end 60 px apart, at 170 and 230.
  for (let way = 20; way <= 120; way += 20) await touch('touchMove', 50 + way, 350 - way);
  await touch('touchEnd');
  await expect.poll(scale).toBe(1);
});
