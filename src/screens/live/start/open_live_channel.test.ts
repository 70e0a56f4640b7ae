/*
 * Checks where openLiveChannel leads and what plays afterwards, with a real router that starts at
 * the search. The stage's surface is a desktop, so success means going to '/live' and not pushing
 * a player.
 */
import { beforeEach, expect, test } from 'vitest';
import { liveSearchQueryProvider } from '../../../live/channels/live_search_query.ts';
import { instantKind } from '../../../platform/navigator/page.ts';
import { Router } from '../../../platform/navigator/router.ts';
import { liveChannel, LiveStage } from '../testing/live_stage.ts';
import { openLiveChannel } from './open_live_channel.ts';

let stage: LiveStage;
let router: Router;

beforeEach(() => {
  stage = new LiveStage();
  const page = () => ({ kind: instantKind, content: null });
  const routes = ['/search', '/home', '/live'].map((path) => ({ path, page }));
  router = new Router({ routes, errorPage: page, initialLocation: '/search' });
});

const open = (name: string) => {
  // Any move away from '/search' unmounts this page, so the router alone says whether the viewer
  // is still there.
  const page = { router, isMounted: () => router.state.path === '/search' };
  return openLiveChannel(stage.providers, page, { channel: liveChannel(name) });
};

test('of two channels picked in a search the live page shows the later one', async () => {
  const answer = stage.holdLease();
  const both = Promise.all([open('a'), open('b')]);
  answer();
  await both;
  // a does start, but when its turn to navigate comes b is still counted or already current, so
  // only b leads to the live page.
  expect([router.state.path, ...stage.playing]).toEqual(['/live', 'b', 'b']);
});

test('a search that was left in the live page does not lie over the channel', async () => {
  stage.providers.read(liveSearchQueryProvider.notifier).set('news');
  await open('a');
  expect([router.state.path, stage.providers.read(liveSearchQueryProvider)]).toEqual(['/live', '']);
});

test('whoever has left the search is not taken to the live page', async () => {
  const answer = stage.holdLease();
  const opened = open('a');
  // Leaves while the claim is open. a still becomes current for a moment and is taken down again
  // because its page is gone.
  router.go('/home');
  answer();
  await opened;
  expect([router.state.path, ...stage.playing]).toEqual(['/home', undefined, undefined]);
});
