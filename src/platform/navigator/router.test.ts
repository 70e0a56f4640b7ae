/*
 * Checks the router's stacks without rendering anything. openRouter builds a router over a fixed
 * tree of routes, the tests navigate, and draw turns the entries into one line that can be
 * compared. The remaining tests look at the promises of pushes and layers, at how often pages are
 * built, and at what observers hear.
 */
import { describe, expect, it } from 'vitest';
import type { Entries } from './entries.ts';
import { instantKind } from './page.ts';
import type { RouterState } from './route.ts';
import { Router } from './router.ts';
import type { Navigation, RouterOptions } from './router.ts';

const page = () => ({ kind: instantKind, content: null });

/**
 * The options are spread last, so given routes replace the whole tree instead of being added to
 * it.
 */
function openRouter(options: Partial<RouterOptions> = {}): Router {
  return new Router({
    initialLocation: '/home',
    errorPage: page,
    routes: [
      {
        shell: (_state, child) => child,
        routes: [
          { path: '/home', page },
          { path: '/search', page },
          { path: '/details/:id', page },
          {
            path: '/settings',
            page,
            routes: [
              { path: 'preferences', redirect: '/settings/about' },
              { path: 'about', page },
              {
                path: 'sources',
                page,
                routes: [
                  { path: 'import/:kind', page },
                  { path: 'add', page },
                  { path: ':id', page, routes: [{ path: 'edit', page }] },
                ],
              },
            ],
          },
        ],
      },
      { path: '/profiles/select', page },
    ],
    ...options,
  });
}

/** The stack in one line: "[/home, /search], /profiles/select, layer". */
function draw(entries: Entries): string {
  // Goes into shells recursively and puts their stack in brackets. Pages appear by path, so a
  // query does not show.
  return entries
    .map((entry) => {
      if (entry.type === 'layer') return 'layer';
      return entry.type === 'page' ? entry.state.path : `[${draw(entry.entries)}]`;
    })
    .join(', ');
}

describe('going to a location', () => {
  // A nested route brings its parents along, lowest first, and a redirect ends in the stack of its
  // target. An unknown location gives a single error page, even where its beginning matches a
  // route: /settings/nowhere/at/all does not open /settings.
  it.each([
    ['/search?q=a', '[/search]'],
    ['/search/', '[/search]'],
    ['/settings/sources/add', '[/settings, /settings/sources, /settings/sources/add]'],
    ['/settings/sources/import/x', '[/settings, /settings/sources, /settings/sources/import/x]'],
    [
      '/settings/sources/7/edit',
      '[/settings, /settings/sources, /settings/sources/7, /settings/sources/7/edit]',
    ],
    ['/settings/preferences', '[/settings, /settings/about]'],
    ['/profiles/select', '/profiles/select'],
    ['/nowhere', '/nowhere'],
    ['/settings/nowhere/at/all', '/settings/nowhere/at/all'],
  ])('%s shows %s', (location, stack) => {
    const router = openRouter();
    router.go(location);
    expect(draw(router.entries)).toBe(stack);
  });

  it('hands the page its parameters, query and extra', () => {
    const router = openRouter();
    const extra = { poster: 'x' };
    // The encoded slash must not split the segment, so the parameter becomes a/b c while the path
    // stays encoded. In the query a plus means a space, and a lone percent sign is kept as it is
    // instead of failing.
    router.go('/details/a%2Fb%20c?provider=tv+db&x=%', extra);
    expect(router.state).toMatchObject({
      path: '/details/a%2Fb%20c',
      pattern: '/details/:id',
      pathParameters: { id: 'a/b c' },
      query: { provider: 'tv db', x: '%' },
    });
    expect(router.state.extra).toBe(extra);
  });

  it('builds a page again for a new query, and leaves it alone otherwise', () => {
    const built: string[] = [];
    const router = openRouter({
      routes: [
        {
          path: '/search',
          page: (state: RouterState) => {
            built.push(state.query['q'] ?? '');
            return page();
          },
        },
      ],
      initialLocation: '/search?q=a',
    });
    // Reads the pages as a view would, so that a build put off until the first read is counted
    // too.
    const read = () => router.entries.map((entry) => entry.type === 'page' && entry.page);
    for (const location of ['/search?q=a', '/search?q=b', '/search?q=b']) {
      read();
      router.go(location);
    }
    read();
    // Four locations in all, counting the initial one, but only two builds: going to the query
    // already shown keeps the built page.
    expect(built).toEqual(['a', 'b']);
    expect(router.state.pageKey).toBe('/search');
  });

  it('asks the redirect of the whole router first, and gives up on a circle', () => {
    const router = openRouter({
      // Paths not listed give undefined and pass on to the routes, as /search does after /a.
      redirect: ({ path }) => ({ '/a': '/search', '/b': '/c', '/c': '/b' })[path],
    });
    router.go('/a');
    expect(draw(router.entries)).toBe('[/search]');
    // The location swaps between /b and /c until the router has followed six redirects, the first
    // and five more. It then shows the error page.
    router.go('/b');
    expect(router.state.pageKey).toMatch(/^error/);
  });
});

describe('pushing and popping', () => {
  it('adds to the open shell, lies over it from outside, and comes back innermost first', () => {
    const router = openRouter();
    // Unlike go, a push adds just the one page, without its parents /settings and
    // /settings/sources.
    void router.push('/settings/sources/add');
    expect(draw(router.entries)).toBe('[/home, /settings/sources/add]');
    void router.push('/profiles/select');
    expect(draw(router.entries)).toBe('[/home, /settings/sources/add], /profiles/select');
    void router.showLayer(() => null);
    expect(draw(router.entries)).toBe('[/home, /settings/sources/add], /profiles/select, layer');

    const seen: string[] = [];
    // Three things were pushed, so three pops succeed and the fourth returns false. The first
    // takes only the layer, and as a layer has no state of its own, the path is still that of the
    // page below.
    while (router.pop()) seen.push(router.state.path);
    expect(seen).toEqual(['/profiles/select', '/settings/sources/add', '/home']);
    expect(router.canPop()).toBe(false);
  });

  it('ends the push with the result, or with none when the page goes another way', async () => {
    const router = openRouter();
    const popped = router.push('/search');
    router.pop('chosen');
    const replaced = router.push('/search');
    // Ends two stories at once: the page pushed before is gone and its promise gets undefined,
    // while this new page waits in its place.
    const left = router.replace('/details/1');
    expect(draw(router.entries)).toBe('[/home, /details/1]');
    router.go('/home');
    const disposed = router.push('/search');
    // The last page is still open here. Disposing must end its promise as well, or the await below
    // would never return.
    router.dispose();
    expect(await Promise.all([popped, replaced, left, disposed])).toEqual([
      'chosen',
      undefined,
      undefined,
      undefined,
    ]);
  });

  it('replaces the only page of a shell without closing the shell', () => {
    const router = openRouter();
    const shell = router.entries[0]?.key;
    // The new page is put in before the old one is taken out, so the shell is never empty and
    // keeps its key.
    void router.replace('/search');
    expect(draw(router.entries)).toBe('[/search]');
    expect(router.entries[0]?.key).toBe(shell);
    // This page belongs outside the shell. Taking /search away then leaves the shell with nothing
    // inside, and it goes too.
    void router.replace('/profiles/select');
    expect(draw(router.entries)).toBe('/profiles/select');
  });

  it('closes a layer with its value, by itself, by Back, or with the page it belongs to', async () => {
    const router = openRouter();
    let close: ((value?: string) => void) | undefined;
    // The shell's key puts the layer into the inner stack beside home, so it can go together with
    // the pages there.
    const show = () =>
      router.showLayer<string>(
        (closeLayer) => {
          // The layer's content is built within the call to showLayer, so close is set as soon as
          // show returns.
          close = closeLayer;
          return null;
        },
        { shellKey: router.entries[0]?.key },
      );

    const chosen = show();
    close?.('yes');
    // The layer is gone and its promise has its value, so a second call changes nothing.
    close?.('too late');
    const back = show();
    // A layer's promise gives only what its own close was called with; the value handed to pop is
    // dropped.
    router.pop('not a value of the layer');
    const gone = show();
    expect(router.isTop('/home')).toBe(false);
    router.go('/search');
    expect(await Promise.all([chosen, back, gone])).toEqual(['yes', undefined, undefined]);
    expect(draw(router.entries)).toBe('[/search]');
  });

  it('tells its observers where people went', () => {
    const seen: string[] = [];
    const observe = ({ action, from, to }: Navigation) =>
      seen.push(`${action} ${from.path} ${to.path}`);
    const router = openRouter({ observers: [observe] });
    void router.push('/details/1');
    router.pop();
    router.go('/search');
    // Going where one already is leaves the state as it was, so the observers hear nothing and
    // three records remain for four calls.
    router.go('/search');
    expect(seen).toEqual(['push /home /details/1', 'pop /details/1 /home', 'go /home /search']);
  });
});
