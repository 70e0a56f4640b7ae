/*
 * Drives the Play button of a title's page in a real browser, with fixed sources, ranking and
 * surface in place of the real providers. A stream stands in for the search, so a test can start
 * with one result and deliver a later one while the button is mounted. Navigation and callbacks
 * are recorded instead of carried out. The cases cover what the button says, whether a press
 * plays, searches or opens the choice of sources, where the focus lies, and how the button fits
 * beside its neighbours.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { candidateOf } from '../../../catalog/candidates/testing/candidate_of.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { candidateRankingProvider } from '../../../catalog/ranking/rank_stream_candidates.ts';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import {
  AsyncValue,
  overrideValue,
  streamProvider,
} from '../../../platform/providers/providers.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { SourceIndexState } from '../../../sources/records/source_index_state.ts';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { progressOf } from '../../../watch_state/testing/records.ts';
import { DetailsPlayButton } from './details_play_button.tsx';

const { host, render } = testRoot();

const film = candidateOf('film', { sourceName: 'Films', qualityLabel: '1080p' });
/**
 * Matched by its title alone and with less than full confidence, so it must not play until someone
 * has chosen it.
 */
const garden = candidateOf('A Borrowed Winter Garden', {
  matchKind: 'titleFallback',
  confidence: 0.85,
});
/**
 * Out of three sources the pending ones count as not yet searched: one pending gives 2 of 3 and an
 * incomplete search. More than three pending ones would make the count negative.
 */
const found = (
  candidates: readonly StreamCandidate[],
  pending: readonly string[] = [],
  unread: readonly string[] = [],
): TitleStreamCandidates => ({
  candidates,
  totalSources: 3,
  searchedSources: 3 - pending.length,
  pendingSourceIds: pending,
  unreadSourceIds: unread,
  complete: pending.length === 0,
});
/**
 * 30 minutes into a film of 60.
 */
const halfSeen = progressOf('film', { positionMs: 1_800_000, durationMs: 3_600_000 });

/**
 * What a case leaves out falls back to a phone with one source and one film that was found.
 */
interface Case {
  readonly surface?: AppSurface;
  readonly sources?: readonly string[];
  readonly streams?: TitleStreamCandidates;
  readonly isResumed?: boolean;
  readonly chosen?: ChosenStream;
  readonly indexState?: SourceIndexState;
  readonly episodeCode?: string;
}

function show({ surface = 'mobile', sources = ['films'], ...given }: Case) {
  const onPlay = vi.fn<(candidate: StreamCandidate) => Promise<void>>(async () => undefined);
  const onShowSources = vi.fn();
  const lookAgain = vi.fn();
  const push = vi.fn<(location: string) => Promise<undefined>>(async () => undefined);
  // Does nothing until the provider runs and puts its own emit here.
  let find = (_found: TitleStreamCandidates): void => undefined;
  // Runs when the component first reads the provider. The first result is emitted at once, so the
  // button does not start without one.
  const streams = streamProvider<TitleStreamCandidates>((_ref, emit) => {
    find = emit;
    emit(given.streams ?? found([film]));
  });
  function Watched() {
    // Replaced before the button renders, so a press is recorded and the test page stays where it
    // is.
    useRouter().push = push;
    return (
      <DetailsPlayButton
        found={useProvider(streams)}
        chosen={AsyncValue.data(given.chosen ?? {})}
        onPlay={(candidate) => void onPlay(candidate)}
        isStarting={false}
        resumed={given.isResumed ? halfSeen : undefined}
        episodeCode={given.episodeCode}
        title=" Le Samouraï "
        lookAgain={lookAgain}
        onShowSources={onShowSources}
      />
    );
  }
  // With no ranking rules and no priorities, only the candidates themselves and an explicit choice
  // affect the outcome.
  const overrides = [
    overrideValue(appSurfaceProvider, surface),
    overrideValue(candidateRankingProvider, { rules: [], locale: 'en', priorities: new Map() }),
    overrideValue(
      sourcesNotifierProvider,
      AsyncValue.data(
        sources.map((id) => sourceOf(id, { name: 'Films', indexState: given.indexState })),
      ),
    ),
  ];
  render(onPage(<Watched />, { surface, overrides }));
  return {
    onPlay,
    onShowSources,
    lookAgain,
    push,
    // Looks the variable up when called. Handing out its present value could give a test the empty
    // function from before the provider ran.
    find: (later: TitleStreamCandidates) => find(later),
  };
}

// The expected texts are the separate text nodes in document order, joined by a bar. One pending
// source of three reads as 2/3, and a source that is also unread is said to be indexing instead. A
// candidate matched only by title does not end the searching line while its source is pending.
test.each<[string, Case]>([
  ['Play|Films · 1080p', {}],
  ['Resume S2E5|Films · 1080p', { isResumed: true, episodeCode: 'S2E5' }],
  ['Play|Films · 1080p|2 sources', { streams: found([film, candidateOf('other')]) }],
  // The episode may still change.
  ['Play|Searching Films… 2/3', { streams: found([], ['films']), episodeCode: 'S1E1' }],
  ['Play|Indexing Films…', { streams: found([], ['films'], ['films']) }],
  // A source that has yet to answer may bring the title itself in a moment.
  ['Play|Searching Films… 2/3', { streams: found([garden], ['films']) }],
  ['Search my sources|Not found automatically.', { streams: found([]) }],
  [
    'Search my sources|"Films" has no usable content right now, or ran into an error.',
    { streams: found([]), indexState: 'error' },
  ],
  ['No source configured', { streams: found([]), sources: [] }],
])('a phone reads "%s"', async (text, given) => {
  show(given);
  // Walks the text nodes instead of reading the text of the host, which would run neighbouring
  // pieces together. Blank nodes are dropped.
  const parts = () => {
    const texts = document.createTreeWalker(host, NodeFilter.SHOW_TEXT);
    const read: string[] = [];
    while (texts.nextNode()) read.push(texts.currentNode.textContent ?? '');
    return read.filter((part) => part.trim()).join('|');
  };
  // Polled, because the texts may settle only some time after the first render.
  await expect.poll(parts).toBe(text);
});

test('what was not found is looked for by its name, and once more by itself', async () => {
  const { lookAgain, push } = show({ streams: found([]) });
  await userEvent.click(page.getByRole('button', { name: 'Search my sources' }));
  // The title is given with spaces around it, and they are gone here. Form encoding turns the
  // inner space into a plus and ï into its two UTF-8 bytes.
  expect(push).toHaveBeenCalledWith('/search?q=Le+Samoura%C3%AF');
  expect(lookAgain).toHaveBeenCalledOnce();
});

test('on a TV Play has the focus from the start, and plays once there is a stream', async () => {
  // Read from the focused element itself, so it also shows when the focus was lost to the body.
  const focused = () => (document.activeElement as HTMLElement | null)?.dataset['focusId'];
  const { onPlay, find } = show({ surface: 'tv', streams: found([], ['films']) });
  await expect.poll(focused).toBe('detail:play');
  await userEvent.keyboard('{Enter}');
  // The press during the search is neither carried out nor remembered: the film found afterwards
  // plays only on the second press.
  expect(onPlay).not.toHaveBeenCalled();
  find(found([film]));
  await expect.element(page.getByText('Films · 1080p')).toBeVisible();
  // The new result must not cost the button its focus, or the next press on the remote would go
  // elsewhere.
  expect(focused()).toBe('detail:play');
  await userEvent.keyboard('{Enter}');
  expect(onPlay).toHaveBeenCalledWith(film);
});

// The two numbers say how often the choice of sources opens and how often something plays. In each
// row it is one or the other.
test.each<[string, Case, number, number]>([
  ['is for people to choose', {}, 1, 0],
  [
    'can be chosen while another source is read for the first time',
    { streams: found([garden], ['films'], ['films']) },
    1,
    0,
  ],
  ['plays once people chose it', { chosen: { id: garden.id } }, 0, 1],
])('what is only called alike %s', async (_, given, timesShown, timesPlayed) => {
  // The row is spread last, so its own streams replace the default of a single title match.
  const { onPlay, onShowSources } = show({ streams: found([garden]), ...given });
  await userEvent.click(page.getByRole('button', { name: 'Play' }));
  expect(onShowSources).toHaveBeenCalledTimes(timesShown);
  expect(onPlay).toHaveBeenCalledTimes(timesPlayed);
});

test('a source with a long name leaves the buttons beside Play where they are', async () => {
  const sourceName = 'Everything for the whole Dubois family';
  show({ surface: 'desktop', streams: found([{ ...film, sourceName }]) });
  const note = page.getByText(`${sourceName} · 1080p`).element();
  const place = note.parentElement!;
  // Lets the place grow as wide as its content asks for, which would reveal a note that pushes it
  // apart.
  place.style.width = 'max-content';
  const button = page.getByRole('button', { name: 'Play' }).element();
  // The place is exactly as wide as the button, although the note is wider than both: it sticks
  // out without taking part in the layout.
  expect(place.offsetWidth).toBe(button.clientWidth);
  expect(note.clientWidth).toBeGreaterThan(button.clientWidth);
});

test('in a narrow window Play covers none of the buttons beside it', async () => {
  show({ surface: 'desktop', isResumed: true });
  const button = page.getByRole('button', { name: 'Resume' });
  await expect.element(button).toBeVisible();
  // The button's root is recognised by its surface attribute, and its parent becomes the narrow
  // row.
  const row = host.querySelector('[data-surface]')!.parentElement!;
  row.style.cssText = 'display: flex; width: 200px';
  const beside = row.appendChild(document.createElement('div'));
  // The neighbour cannot shrink, so 100 of the 200 pixels are left for Play.
  beside.style.cssText = 'flex: none; width: 100px';
  // The visible face is measured and not the button around it, as the face could stick out of a
  // button that has shrunk.
  const face = button.element().firstElementChild!;
  expect(face.getBoundingClientRect().right).toBeLessThanOrEqual(
    beside.getBoundingClientRect().left,
  );
});

test('the line of a phone leads to the choice while a source is read for the first time', async () => {
  // The copy needs an id of its own to count as a second source. The source is both pending and
  // unread, yet the line offers the choice already.
  const streams = found([garden, { ...garden, id: 'another' }], ['films'], ['films']);
  const { onShowSources } = show({ streams });
  await userEvent.click(page.getByText('2 sources'));
  expect(onShowSources).toHaveBeenCalledOnce();
});
