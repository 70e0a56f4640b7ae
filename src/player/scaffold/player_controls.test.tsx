/*
 * The player's layout is rendered in a browser on top of a staged engine, and keys, clicks, drags
 * and taps are judged by what they cause: commands to the engine, requests opened, the element in
 * focus and whether the controls show. play puts a new stage into the shared variable that the
 * other helpers read and afterEach disposes, so it has to run before any of them. Time passes by
 * stage.time, and changes of the engine's state are reported by stage.tell. What depends on
 * rendering is polled, since the page follows the state a little later.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { withResolvers } from '../../platform/providers/with_resolvers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PlayerLayout } from '../layout/player_layout.tsx';
import { channelFor, PlayerStage, requestFor } from '../testing/player_stage.ts';
import type { PlayerInputs } from './player_inputs.ts';

const { render } = testRoot();
let stage: PlayerStage;

afterEach(() => stage.player.dispose());

async function play(
  surface: AppSurface,
  request: PlaybackRequest,
  changes: Partial<PlayerInputs> = {},
): Promise<void> {
  stage = new PlayerStage(request, { surface, ...changes });
  const { player } = stage;
  render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface }));
  // Positions expected in the tests follow from these numbers: one skip from 60 leads to 70, and
  // at 340 the next episode is 20 s away.
  await stage.play({ at: 60, duration: 360 });
}

/**
 * Null when the focused element carries no such id, as is the case for the body when nothing has
 * the focus.
 */
const focused = () => document.activeElement?.getAttribute('data-focus-id');
/** No keyboard of the tests has it. */
const pressPlayPause = async (): Promise<void> => {
  // The event is made by hand and must bubble, because it starts at the focused element and may be
  // handled by one of its ancestors.
  const key = new KeyboardEvent('keydown', { key: 'MediaPlayPause', bubbles: true });
  document.activeElement?.dispatchEvent(key);
  await stage.settle();
};
/** What has got the focus since the last key has it by then. */
const focusIsMoved = (): Promise<void> => new Promise((resolve) => afterNextFrame(resolve));
const seeks = () => stage.commands.filter((command) => command.startsWith('seek'));
/**
 * This looks at the page and not at the view's state, so it may lag behind a change; callers that
 * wait for one poll it.
 */
const areControlsShown = () => document.querySelector('[data-player-controls]') !== null;
const hideControls = async (): Promise<void> => {
  await stage.time.pass(5000);
  await expect.poll(areControlsShown).toBe(false);
};

test('a remote skips once while it is held, and turns to the controls by the other keys', async () => {
  await play('tv', requestFor('a.mkv'));
  await expect.poll(areControlsShown).toBe(true);
  expect(focused()).toBeNull();
  await hideControls();

  // The key is pressed five times without a release in between, yet only one skip of 10 s follows,
  // from 60 to 70.
  await userEvent.keyboard('{ArrowRight>5/}');
  expect(seeks()).toEqual(['seek 70 absolute+exact']);
  await expect.poll(areControlsShown).toBe(true);
  expect(focused()).toBeNull();

  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(focused).toBe('player:play-pause');
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(focused).toBe('player:seek-bar');
  // On the seek bar each repeat counts, unlike before: ten steps of 10 s lead from 70 to 170.
  await userEvent.keyboard('{ArrowRight>10/}');
  expect(seeks().at(-1)).toBe('seek 170 absolute+exact');
  expect(focused()).toBe('player:seek-bar');

  await stage.tell({ 'time-pos': 170 });
  await hideControls();
  // With the controls hidden again the arrow skips directly, from 170 back to 160.
  await userEvent.keyboard('{ArrowLeft}');
  expect(seeks().at(-1)).toBe('seek 160 absolute+exact');
});

test.each<AppSurface>(['tv', 'desktop'])(
  'on %s, the subtitles lie above the controls while these show',
  async (surface) => {
    await play(surface, requestFor('a.mkv'), { videoFit: 'stretch' });
    const setProperty = vi.spyOn(stage.player.engine, 'setProperty');
    // The position may be set many times while the layout changes, and only the latest value
    // counts.
    const place = () => setProperty.mock.calls.findLast(([name]) => name === 'sub-pos')?.[1];
    await hideControls();
    await expect.poll(place).toBe('100');
    stage.player.controls.revealControls();
    const bar = await page.getByLabelText('Position', { exact: true }).findElement();
    const picture = await page.getByTestId('player:layer:video').findElement();
    const { top, height } = picture.getBoundingClientRect();
    // The upper edge of the seek bar as a percentage of the picture's height: a bar at 540 px over
    // a picture of 600 px that starts at 0 gives 90. The subtitles may lie no lower than that,
    // with one percent to spare for rounding.
    const seenPercent = (100 * (bar.getBoundingClientRect().top - top)) / height;
    await expect.poll(() => Number(place())).toBeLessThanOrEqual(seenPercent + 1);
  },
);

test.each([
  ['film', requestFor('a.mkv')],
  ['channel', channelFor('a.ts')],
])('on a TV, OK neither ends nor pauses a %s while it opens', async (_kind, request) => {
  await play('tv', request);
  // Not awaited, because the presses have to arrive while the opening is still under way.
  void stage.player.openPlayback();
  await page.getByTestId('player:layer:loading').findElement();
  // One press could miss a focus that arrives late. Each round therefore lets 2 s pass first and
  // then waits until the focus has moved, so that the next OK would hit a button that has taken
  // it.
  for (let presses = 0; presses < 3; presses++) {
    await stage.time.pass(2000);
    await userEvent.keyboard('{Enter}');
    await focusIsMoved();
  }
  expect(stage.reports.onExit).not.toHaveBeenCalled();
  expect(stage.player.engine.isPaused).toBe(false);
});

test('the way out of a film that opens is reached by an arrow, not by a pause', async () => {
  await play('tv', requestFor('a.mkv'));
  void stage.player.openPlayback();
  await page.getByTestId('player:layer:loading').findElement();
  await pressPlayPause();
  expect(stage.player.engine.isPaused).toBe(true);
  await focusIsMoved();
  // The pause leaves the focus where it was; only the arrow below brings it to the way out, so
  // that OK can't leave by accident.
  expect(focused()).toBeNull();
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(focused).toBe('player:back-loading');
  await userEvent.keyboard('{Enter}');
  expect(stage.reports.onExit).toHaveBeenCalledOnce();
});

test.each<AppSurface>(['tv', 'desktop'])(
  'on %s, channels follow each other although each shows its controls',
  async (surface) => {
    const names = ['b.ts', 'c.ts'];
    await play(surface, channelFor('a.ts'), {
      adjacentLiveChannel: async () => channelFor(names.shift() ?? 'none'),
    });
    await userEvent.keyboard('{ArrowUp}');
    await stage.settle();
    // The way out has the focus of a remote until the channel is there.
    await userEvent.keyboard('{ArrowUp}');
    await stage.settle();
    // c.ts is asked for while b.ts is still opening, since the stage reports no playback before
    // the next line.
    expect(stage.opened).toEqual(['a.ts', 'b.ts', 'c.ts']);
    await stage.play();
    await expect.poll(areControlsShown).toBe(true);
    await expect.poll(focused).toBeNull();
  },
);

test.each<AppSurface>(['tv', 'desktop'])(
  'on %s, a channel that fails leaves the way to others open',
  async (surface) => {
    await play(surface, channelFor('a.ts'), {
      adjacentLiveChannel: async () => channelFor('b.ts'),
      liveChannelByNumber: async (_request, number) => channelFor(`${number}.ts`),
      livePicker: async () => channelFor('picked.ts'),
    });
    // Brings the current channel to the failure view. Time has to pass before that view is looked
    // for, and the Retry button proves that it is there, so what follows acts on a failed channel.
    const fail = async (): Promise<void> => {
      await stage.fail('OPEN_FAILED', 'http: HTTP error 404 Not Found');
      await stage.time.pass(4000);
      await page.getByRole('button', { name: 'Retry' }).findElement();
    };
    await fail();
    document.activeElement?.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'ChannelUp', bubbles: true }),
    );
    await stage.settle();
    expect(stage.opened).toEqual(['a.ts', 'b.ts']);
    await fail();
    // The digits are first gathered on a layer of their own, and the channel opens only after a
    // pause in typing, for which the 1.6 s below suffice.
    await userEvent.keyboard('42');
    await expect.element(page.getByTestId('player:layer:live-digits')).toHaveTextContent('42');
    await stage.time.pass(1600);
    expect(stage.opened).toEqual(['a.ts', 'b.ts', '42.ts']);
    await fail();
    await userEvent.click(page.getByRole('button', { name: 'Channels' }).last());
    await stage.settle();
    expect(stage.opened).toEqual(['a.ts', 'b.ts', '42.ts', 'picked.ts']);
  },
);

test('a channel keeps the list of its sounds while it is opened anew for another one', async () => {
  await play('desktop', channelFor('a.ts'));
  // Two sound tracks, the first of them selected, give the Audio button something to choose from.
  const sounds = [1, 2].map((id) => ({ type: 'audio', id, selected: id === 1 }));
  await stage.tell({ 'track-list': sounds });
  const list = page.getByRole('button', { name: 'Audio' });
  await expect.element(list).toBeVisible();
  stage.player.tracks.selectAudioTrack('2');
  await stage.settle();
  expect(stage.openings).toHaveLength(2);
  // The second opening has reported no tracks yet, so the button that is still visible can't
  // depend on the engine's present list alone.
  expect(stage.player.engine.state.tracks.audio).toEqual([]);
  await expect.element(list).toBeVisible();
  // The remembered list belongs to a.ts and must not be offered for b.ts.
  await stage.player.channels.switchToLiveRequest(channelFor('b.ts'));
  await expect.element(list).not.toBeInTheDocument();
});

test('a clicked button leaves the keys to the player, also when it is gone', async () => {
  await play('desktop', requestFor('a.mkv'));
  const presses = () => stage.commands.filter((command) => command.startsWith('set pause'));
  // The right button must trigger nothing. If it did, the list at the end would hold one more
  // command.
  await userEvent.click(page.getByRole('button', { name: 'Pause' }), { button: 'right' });
  await userEvent.click(page.getByRole('button', { name: 'Pause' }));
  await stage.tell({ pause: true });
  await userEvent.keyboard(' ');
  await stage.tell({ pause: false });
  await hideControls();
  await userEvent.keyboard(' ');
  // One entry each for the left click, for Space while the clicked button is still there, and for
  // Space after it has gone with the controls.
  expect(presses()).toEqual(['set pause yes', 'set pause no', 'set pause yes']);
});

test('a desktop can be paused also while the next episode is announced', async () => {
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7' };
  await play('desktop', requestFor('1.mkv', { identity }), {
    onNextEpisode: async () => requestFor('2.mkv', { identity }),
  });
  await stage.tell({ 'time-pos': 340 });
  await page.getByTestId('player:up-next').findElement();
  // Space has to reach the player here, not a button on the card that has just appeared.
  await userEvent.keyboard(' ');
  expect(stage.commands.at(-1)).toBe('set pause yes');
});

// Both rows leave the episode at 340 of 360 s, so the position can't explain the difference; only
// the button does.
test.each([
  ['Play now', true],
  ['Next episode', false],
])(
  'an episode counts as seen when the next one is begun from its card, not from the controls: %s',
  async (button, completed) => {
    const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7' };
    await play('desktop', requestFor('1.mkv', { identity }), {
      onNextEpisode: async () => requestFor('2.mkv', { identity }),
    });
    await stage.tell({ 'time-pos': 340 });
    await page.getByRole('button', { name: button }).click();
    await stage.settle();
    expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
    // The last report is the one that counts, and its second argument carries the completed flag.
    expect(stage.reports.onProgress.mock.lastCall?.[1]).toMatchObject({ completed });
  },
);

test("the keys that mean nothing to a button are the player's, whatever has the focus", async () => {
  await play('tv', requestFor('a.mkv'));
  await hideControls();
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(focused).toBe('player:play-pause');
  // The play-pause button has the focus at this moment. If both it and the player took the key,
  // the film would be paused and resumed by one press.
  await pressPlayPause();
  await stage.tell({ pause: true });
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(focused).toBe('player:seek-bar');
  await pressPlayPause();
  // Exactly one command for each of the two presses, the second of them made from the seek bar,
  // which keeps its focus.
  expect(stage.commands.slice(-2)).toEqual(['set pause yes', 'set pause no']);
  expect(focused()).toBe('player:seek-bar');
});

test('whoever plays a film again sees that it waits for the leave to do so', async () => {
  const leave = withResolvers<void>();
  // This promise stays open until the test resolves it, which holds the player in its wait.
  await play('desktop', requestFor('a.mkv'), { onRequestChanged: () => leave.promise });
  // The film ends here, and with that the leave goes back to the page; that is why Play has to ask
  // first.
  await stage.tell({ 'time-pos': 359.9, 'eof-reached': true });
  const isWaiting = () => document.querySelector('[data-testid="player:layer:loading"]') !== null;
  expect(isWaiting()).toBe(false);
  await page.getByRole('button', { name: 'Play' }).click();
  await expect.poll(isWaiting).toBe(true);
  // The loading layer is up, but nothing may reach the engine before the answer.
  expect(seeks()).toEqual([]);
  leave.resolve();
  await expect.poll(isWaiting).toBe(false);
  expect(seeks()).toEqual(['seek 0 absolute+exact']);
});

test('without a length a click on the seek bar leads nowhere', async () => {
  await play('desktop', requestFor('a.ts'));
  // A duration of 0 leaves no time that a place on the bar could stand for, so the click must not
  // become a seek to a made-up position.
  await stage.tell({ duration: 0 });
  await userEvent.click(page.getByRole('slider'));
  await stage.settle();
  expect(seeks()).toEqual([]);
});

test('a drag on the seek bar seeks once, when it ends', async () => {
  await play('desktop', requestFor('a.mkv'));
  const bar = page.getByRole('slider');
  const { width } = bar.element().getBoundingClientRect();
  // Turns a share of the bar's width into an offset in pixels from its left edge.
  const at = (share: number) => ({ x: width * share, y: 14 });
  // However slow the machine is, the mouse moves before its press counts as a tap.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await userEvent.dragAndDrop(bar, bar, { sourcePosition: at(0.2), targetPosition: at(0.6) });
  vi.useRealTimers();
  // The drag ends at 0.6 of 360 s, which is 216,000 ms. A precision of -3 accepts a difference of
  // less than 500 ms, enough for the rounding of pixels.
  await expect.poll(() => stage.player.view.seekTarget).toBeCloseTo(216_000, -3);
  // The places passed on the way, from 0.2 onwards, must not lead to seeks of their own.
  expect(seeks()).toHaveLength(1);
});

test('a keyboard reaches the seek bar, and moves the film for as long as an arrow is held; a mouse leaves the keys to the player', async () => {
  await play('desktop', requestFor('a.mkv'));
  const bar = page.getByRole('slider');
  // A click at the left edge leads to 0, the start for the steps counted below, and it must not
  // leave the focus on the bar.
  await userEvent.click(bar, { position: { x: 0, y: 14 } });
  await expect.poll(seeks).toEqual(['seek 0 absolute+exact']);
  await expect.element(bar).not.toHaveFocus();
  // The number of stops depends on how many controls can take the focus ahead of the bar, so a new
  // button there changes it.
  for (let stops = 0; stops < 4; stops++) await userEvent.keyboard('{Tab}');
  await expect.element(bar).toHaveFocus();
  // Ten steps of 10 s lead from 0 to 100, and the single one back to 90.
  await userEvent.keyboard('{ArrowRight>10/}{ArrowLeft}');
  expect(seeks().slice(-2)).toEqual(['seek 100 absolute+exact', 'seek 90 absolute+exact']);
  // The bar has no use for Space, so the player takes it, and the focus stays where it is.
  await userEvent.keyboard(' ');
  expect(stage.commands.at(-1)).toBe('set pause yes');
  await expect.element(bar).toHaveFocus();
});

test('the next episode is announced once, however long it counts down', async () => {
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7' };
  await play('mobile', requestFor('1.mkv', { identity }), {
    onNextEpisode: async () => requestFor('2.mkv', { identity }),
  });
  const said: (string | null)[] = [];
  // The visible countdown goes from 20 to 15 between the two positions.
  for (const position of [340, 345]) {
    await stage.tell({ 'time-pos': position });
    await page.getByText(`Autoplay in ${360 - position}`).findElement();
    said.push((await page.getByRole('status').findElement()).textContent);
  }
  // Screen readers read out a status when its text changes, so the countdown must stay out of it.
  // The missing space comes from textContent, which joins the texts of neighbouring elements
  // directly.
  expect(said).toEqual(['Up next2', 'Up next2']);
});

test('a tap that comes with the mouse does not hide what that showed, but two quick taps show and hide', async () => {
  await play('desktop', requestFor('a.mkv'));
  // Lets the given time pass, taps once and tells whether the controls show afterwards.
  const tapAfter = async (delayMs: number): Promise<boolean> => {
    await stage.time.pass(delayMs);
    stage.player.controls.toggleControlsByTap();
    return stage.player.view.areControlsShown;
  };
  // The controls already show when this tap comes, 300 ms later, and it leaves them up; another
  // 200 ms on, a tap hides them.
  expect(await tapAfter(300)).toBe(true);
  expect(await tapAfter(200)).toBe(false);
  // After a hide, a tap shows the controls, and the next one hides them with no time in between:
  // what a tap itself has shown needs no waiting period.
  expect(await tapAfter(0)).toBe(true);
  expect(await tapAfter(0)).toBe(false);
});

test('controls that something needs heed nothing, and stay for a moment afterwards', async () => {
  await play('desktop', requestFor('a.mkv'));
  const { controls } = stage.player;
  const list = withResolvers<void>();
  // Until the promise settles, neither the tap, nor 10 s without input, nor the direct call to
  // hide may take the controls away.
  const isClosed = controls.keepControlsWhile(list.promise);
  controls.toggleControlsByTap();
  await stage.time.pass(10_000);
  controls.hideControls();
  list.resolve();
  await isClosed;
  // This tap comes right after the list has closed and must not hide anything either. The controls
  // are still up at 2900 ms and gone at 3000 ms, so the usual time runs anew from the closing.
  controls.toggleControlsByTap();
  await stage.time.pass(2900);
  expect(stage.player.view.areControlsShown).toBe(true);
  await stage.time.pass(100);
  expect(stage.player.view.areControlsShown).toBe(false);
});

test('the controls stay while a list of theirs is open', async () => {
  // The promise never settles, which keeps the list open for the whole test.
  const layers = { showLayer: () => new Promise<undefined>(() => undefined) };
  await play('desktop', requestFor('a.mkv'), { layers });
  await userEvent.click(page.getByRole('button', { name: 'More options' }));
  await stage.time.pass(10_000);
  expect(areControlsShown()).toBe(true);
});

const pressBackButton = async (): Promise<void> => {
  // In a mouse event, button 3 is the one for going back. The press is cancelable so that a
  // handler can keep the browser from acting on it too.
  const press = new MouseEvent('mousedown', { button: 3, bubbles: true, cancelable: true });
  page.getByTestId('player:layer:tap-surface').element().dispatchEvent(press);
};

test.each([
  ['Escape leads', () => userEvent.keyboard('{Escape}')],
  ["the mouse's back button leads", pressBackButton],
])(
  'on a desktop %s out of full screen first, and then out of the player',
  async (_what, goBack) => {
    await play('desktop', requestFor('a.mkv'));
    // Only the view is told that it fills the screen, so the first step back has something to
    // leave; the call to the window is checked below.
    stage.player.show({ isFullscreen: true });
    await goBack();
    await stage.settle();
    expect(stage.window.setFullScreen).toHaveBeenLastCalledWith(false);
    expect(stage.reports.onExit).not.toHaveBeenCalled();
    await goBack();
    expect(stage.reports.onExit).toHaveBeenCalledOnce();
  },
);

test('a bar of the app covers no control', async () => {
  const height = 90;
  document.body.style.setProperty('--bottom-inset', `${height}px`);
  // The style sits on the body, which all tests of the file share. Removing it here works also
  // when an expectation fails, and later tests don't inherit the inset.
  onTestFinished(() => void document.body.style.removeProperty('--bottom-inset'));
  await play('mobile', channelFor('a.ts'));
  const more = await page.getByRole('button', { name: 'More options' }).findElement();
  // The lower edge of the button must end at or above the 90 px that the bar takes from the bottom
  // of the window.
  expect(more.getBoundingClientRect().bottom).toBeLessThanOrEqual(window.innerHeight - height);
});
