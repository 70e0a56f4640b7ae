/*
 * Checks subtitles by the pixels that the real engine draws, not by the options it was given.
 * Before a test an event hub, a media host and an engine are set up anew; the film is opened
 * paused, and single pictures of it are fetched over HTTP. As the film stands still, what differs
 * between two pictures is the text: the first test measures the rows it covers, the second
 * compares whole pictures.
 */
import { once } from 'node:events';
import { get, type IncomingMessage } from 'node:http';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HostEventHub } from '../../../host/host_event_hub.ts';
import { createMedia } from '../../../host/media/media.ts';
import { firstPicture, type Picture } from '../../../host/media/testing/first_picture.ts';
import { PageAccess } from '../../../host/server/page_access.ts';
import type { DefaultVideoFit } from '../../core/settings/setting_choices.ts';
import type { LayoutSize } from '../../orvy_design/layout/view_size.ts';
import { Address } from '../../platform/address/address.ts';
import { pictureStreamAddress } from '../../platform/host/picture_stream.ts';
import { MediaEngine } from '../../platform/media/media_engine.ts';
import { engineOptions } from './engine_options.ts';
import { liftSubtitles, styleSubtitles } from './subtitle_style.ts';

const FITS = { fit: 'contain', zoom: 'cover', stretch: 'fill' } as const;
/**
 * The engine may draw a change some time after it was asked, so a check is repeated every 20 ms
 * for up to 10 s.
 */
const PATIENCE = { timeout: 10_000, interval: 20 };
const CONTROLS_HEIGHT = 90;

const access = PageAccess.forPage(4000);
const headers = { cookie: access.cookie, origin: access.pageOrigin };
let engine: MediaEngine;
let close: () => Promise<void>;

beforeEach(async () => {
  const events = new HostEventHub();
  const media = await createMedia(events, access);
  engine = new MediaEngine({ media, listen: events.listen.bind(events) });
  close = () => media.close();
});

afterEach(async () => {
  await engine.dispose();
  await close();
});

async function draw(view: LayoutSize, fit: DefaultVideoFit): Promise<Picture> {
  const address = pictureStreamAddress(await engine.pictures(), { ...view, fit: FITS[fit] });
  const [response] = (await once(get(address, { headers }), 'response')) as [IncomingMessage];
  return firstPicture(response);
}

/** Where two pictures differ, from the upper edge of the view. */
function changedRows(view: LayoutSize, before: Picture, { head, pixels }: Picture) {
  const rowBytes = head.width * 4;
  const rowOf = (picture: Buffer, row: number) =>
    picture.subarray(row * rowBytes, (row + 1) * rowBytes);
  const rows = Array.from({ length: head.height }, (_, row) => row).filter(
    (row) => !rowOf(pixels, row).equals(rowOf(before.pixels, row)),
  );
  // The picture comes without the bars above and below it: 220 rows in a view of 844 begin at 312.
  // When no row differs, both edges are NaN, which no comparison accepts, so the caller tries
  // again.
  const barHeight = (view.height - head.height) / 2;
  return { top: barHeight + (rows[0] ?? NaN), bottom: barHeight + (rows.at(-1) ?? NaN) };
}

const desktop = { width: 900, height: 600 };
const phone = { width: 390, height: 844 };

// The lowest row is where the controls begin, 600 - 90 = 510 in the window, or the end of the
// picture where that is higher. On the phone text shrinks by 390 / 720, so 39 rows become about
// 21.
test.each<[DefaultVideoFit, string, LayoutSize, textHeight: number, lowest: number]>([
  ['fit', 'a window', desktop, 39, 510],
  ['zoom', 'a wide window', { width: 1000, height: 420 }, 39, 330],
  ['stretch', 'a window', desktop, 39, 510],
  // Here the picture ends far above the controls.
  ['fit', 'an upright phone', phone, 20, 531],
  ['zoom', 'an upright phone', phone, 20, 754],
])('with "%s" in %s, subtitles are seen whole', async (fit, _name, view, textHeight, lowest) => {
  // Hidden at first, so that the picture drawn before holds none of the text.
  await engine.open({
    url: 'test/world/media/files/film.mkv',
    paused: true,
    options: { start: '1', sid: '1', 'sub-visibility': 'no' },
  });
  // Without the size of the video the style would reckon with the whole height of the view.
  await expect.poll(() => engine.state).toMatchObject({ buffering: false, video: {} });
  const picture = { view, video: engine.state.video, fit };
  const before = await draw(view, fit);
  await styleSubtitles(engine, picture);
  liftSubtitles(engine, picture, CONTROLS_HEIGHT);
  await engine.setProperty('sub-visibility', 'yes');
  await vi.waitFor(async () => {
    const { top, bottom } = changedRows(view, before, await draw(view, fit));
    expect(Math.abs(bottom - top - textHeight)).toBeLessThan(3);
    expect(bottom).toBeLessThan(lowest);
    expect(bottom).toBeGreaterThan(lowest - 30);
  }, PATIENCE);
});

test('words of Arabic and Hebrew subtitles stand in their order, also around others', async () => {
  const request = {
    url: Address.empty,
    title: '',
    isLive: false,
    protocol: 'progressive',
    headers: {},
    episodes: [],
    startHeld: false,
  } as const;
  const line = 'كنت في Paris (עם 3 חברים).';
  const options = engineOptions(request, { useSoftware: true, restartAtLiveEdge: false });
  await engine.open({ url: 'test/world/media/files/film.mkv', paused: true, options });
  await expect.poll(() => engine.state).toMatchObject({ buffering: false, video: {} });
  const film = (await draw(desktop, 'fit')).pixels;
  // The mark says that all of it runs to the left.
  const subtitles = [line, `\u202b${line}`].map((text) => ({
    isDefault: false,
    isForced: false,
    read: async () => `WEBVTT\n\n00:00.000 --> 09:00.000\n${text}`,
  }));
  engine.offerSubtitles(subtitles);
  const pictures: Buffer[] = [];
  // The offered tracks are taken from the end, since the film has subtitles of its own.
  for (const { id } of engine.state.tracks.subtitle.slice(-subtitles.length)) {
    await engine.selectTrack('subtitle', id);
    await vi.waitFor(async () => {
      const { pixels } = await draw(desktop, 'fit');
      expect(pixels.equals(film)).toBe(false);
      pictures.push(pixels);
    }, PATIENCE);
    // The text must be gone before the next track is chosen, or what is left of the first would
    // pass for the second.
    await engine.selectTrack('subtitle', 'no');
    await vi.waitFor(async () => {
      expect((await draw(desktop, 'fit')).pixels.equals(film)).toBe(true);
    }, PATIENCE);
  }
  expect(pictures).toHaveLength(2);
  // The order found by the letters alone must equal the one that the mark asks for.
  expect(pictures[0]!.equals(pictures[1]!)).toBe(true);
});
