/*
 * Builds the page for an unmatched location: a neutral notice that shows the path in question and
 * a button that sends the router to the given start location.
 */
import wrongLocation from '@material-symbols/svg-400/rounded/wrong_location-fill.svg';
import { useTexts } from '../../core/texts/use_texts.ts';
import { instantKind, type Page } from '../../platform/navigator/page.ts';
import { useRouter, useRouterState } from '../../platform/navigator/use_page.ts';
import { PageNotice } from './page_frame/page_notice.tsx';

/** For a location that no route knows; the app leads back to where it began. */
export function unknownLocationPage(startLocation: string): Page {
  // The notice is a component of its own because it calls hooks, which this plain function must
  // not do outside a render.
  return { kind: instantKind, content: <UnknownLocation startLocation={startLocation} /> };
}

function UnknownLocation({ startLocation }: { startLocation: string }) {
  const { pages } = useTexts();
  const router = useRouter();
  return (
    <PageNotice
      tone="neutral"
      icon={wrongLocation}
      title={pages.notFound}
      message={useRouterState().path}
      primaryAction={{
        label: pages.backToStart,
        focusId: 'unknown:start',
        onPressed: () => router.go(startLocation),
      }}
    />
  );
}
