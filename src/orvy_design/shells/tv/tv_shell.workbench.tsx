/*
 * Shows the TV shell with generated pictures, so that backdrops, ambient colour, rail and page
 * changes can be tried without real titles. A router of its own holds a home page with two rows of
 * cards, a search page without art and a details page. Both pages with art hand it to the shell
 * through one hook, which registers it under an owner and takes it back when the page goes.
 */
import home from '@material-symbols/svg-400/rounded/home.svg';
import search from '@material-symbols/svg-400/rounded/search.svg';
import { useEffect, useState, type ReactNode } from 'react';
import { detailsKindFor } from '../../../app/routes/page_kinds/details_kinds.tsx';
import { NavigatorView } from '../../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../../platform/navigator/page.ts';
import type { Route } from '../../../platform/navigator/route.ts';
import { Router } from '../../../platform/navigator/router.ts';
import {
  usePageAnimation,
  useRouter,
  useRouterState,
} from '../../../platform/navigator/use_page.ts';
import { TvPageFocusable } from '../../../tv_focus/tv_page_focusable.tsx';
import type { WorkbenchItem } from '../../../workbench/workbench_item.ts';
import { SearchResultCard } from '../../cards/search_result_card.tsx';
import { TitledCardRail } from '../../cards/titled_card_rail.tsx';
import { BackdropScrollReporter } from '../../page_art/backdrop_scroll_reporter.tsx';
import { useBackdropArtRegistry, useTvAmbientRegistry } from '../../page_art/page_art_scopes.ts';
import { radii } from '../../theme/app_theme.ts';
import { TvNavigationShell } from './tv_navigation_shell.tsx';

/**
 * Hues in degrees; the same number also names the card and forms its path, so card 90 opens
 * /details/90.
 */
const CARDS = [20, 90, 150, 210, 270, 330];

export const items: readonly WorkbenchItem[] = [
  { name: 'TV shell with art', surfaces: ['tv'], render: () => <ShellWithArt /> },
];

const routes: readonly Route[] = [
  {
    shell: (_, pages) => <Shell>{pages}</Shell>,
    routes: [
      { path: '/home', page: () => ({ kind: instantKind, content: <Home /> }) },
      { path: '/search', page: () => ({ kind: instantKind, content: 'Without art' }) },
      {
        path: '/details/:hue',
        // Path parameters are text, so "90" becomes the number 90 before it is used as a hue.
        page: ({ pathParameters }) => ({
          kind: detailsKindFor('tv', false),
          content: <Details hue={Number(pathParameters['hue'])} />,
        }),
      },
    ],
  },
];

function ShellWithArt() {
  const errorPage = () => ({ kind: instantKind, content: null });
  // Held in state so that a redraw keeps the stack of pages instead of starting again at /home.
  const [router] = useState(() => new Router({ initialLocation: '/home', routes, errorPage }));
  return <NavigatorView router={router} />;
}

function Shell({ children }: { children: ReactNode }) {
  const router = useRouter();
  const { path } = useRouterState();
  // Compares the whole path, so one such as /details/90 matches neither destination.
  const destination = (label: string, target: string, icon: string) => ({
    label,
    icon,
    isSelected: path === target,
    onSelect: () => router.go(target),
  });
  return (
    <TvNavigationShell
      location={path}
      isBare={false}
      destinations={[destination('Home', '/home', home), destination('Search', '/search', search)]}
    >
      {children}
    </TvNavigationShell>
  );
}

function Home() {
  // Follows the card that was focused last. Losing the focus changes nothing, so the colour stays
  // while the remote is in the rail.
  const [hue, setHue] = useState(CARDS[0]!);
  const router = useRouter();
  // The picture stays at hue 20 while the ambient colour follows the focus. The scroll reporter
  // gets the same owner that the art is registered under.
  const owner = useArt({ art: CARDS[0]!, ambient: hue, extent: 340 });
  return (
    <BackdropScrollReporter owner={owner}>
      <div style={{ height: '100%', overflow: 'hidden auto', padding: '320px 48px 48px 24px' }}>
        {['First', 'Second'].map((title) => (
          <TitledCardRail
            key={title}
            title={title}
            rowHeight={315}
            cards={CARDS.map((one) => (
              <div key={one} style={{ width: 170 }}>
                <SearchResultCard
                  title={`Title ${one}`}
                  label={`${title} ${one}`}
                  placeholder={<Picture hue={one} />}
                  onFocusChange={(isFocused) => isFocused && setHue(one)}
                  onSelect={() => void router.push(`/details/${one}`)}
                />
              </div>
            ))}
          />
        ))}
      </div>
    </BackdropScrollReporter>
  );
}

function Details({ hue }: { hue: number }) {
  const router = useRouter();
  // The owner is not needed here, as this page reports no scrolling.
  useArt({ art: hue, ambient: hue, extent: 378 });
  return (
    <div style={{ padding: '180px 48px' }}>
      <TvPageFocusable
        borderRadius={radii.pill}
        label="back"
        autofocus
        onSelect={() => void router.pop()}
      >
        <div style={{ padding: '12px 24px' }}>Back from title {hue}</div>
      </TvPageFocusable>
    </div>
  );
}

interface PageArt {
  readonly art: number;
  readonly ambient: number;
  readonly extent: number;
}

/** Has the shell show pictures behind the page; the answer owns them. */
function useArt({ art, ambient, extent }: PageArt): object {
  // An empty object that serves by its identity alone; state keeps the first one, so later
  // registrations come from the same owner.
  const [owner] = useState({});
  const backdrops = useBackdropArtRegistry();
  const ambients = useTvAmbientRegistry();
  const animation = usePageAnimation();
  // Has no cleanup of its own: a changed picture is registered again under the same owner, without
  // being taken away in between.
  useEffect(() => {
    backdrops?.register(owner, { key: `${art}`, extent, view: <Picture hue={art} /> }, animation);
  }, [owner, backdrops, animation, art, extent]);
  // Kept apart from the art so that a move of the focus touches the ambient colour alone: on card
  // 90 it registers "90", while the art "20" is left as it is.
  useEffect(() => {
    ambients?.register(owner, `${ambient}`, <Picture hue={ambient} />, animation);
  }, [owner, ambients, animation, ambient]);
  // Gives both back when the page unmounts or a registry is exchanged. The hues are left out of
  // the dependencies, since otherwise each new colour would first remove the old one.
  useEffect(
    () => () => {
      backdrops?.unregister(owner);
      ambients?.unregister(owner);
    },
    [owner, backdrops, ambients],
  );
  return owner;
}

function Picture({ hue }: { hue: number }) {
  // Runs from a light spot right of the middle to a dark tone that is reached at 60% of the radius
  // and fills the rest. Hue 210 goes from a light to a dark blue.
  const background = `radial-gradient(circle at 70% 30%, hsl(${hue} 80% 70%), hsl(${hue} 60% 25%) 60%)`;
  return <div style={{ width: '100%', height: '100%', background }} />;
}
