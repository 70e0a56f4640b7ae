/*
 * Gives a session its own router, apart from the app's, and shows the playback as that router's
 * page. Before the playback is mounted, `FreeLine` waits for the previous one to close and shows a
 * loader. The router lives as long as the screen does.
 */
import { useEffect, useState } from 'react';
import { LoaderStartScope } from '../../../orvy_design/brand/loader_start.ts';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { NavigatorView } from '../../../platform/navigator/navigator_view.tsx';
import { instantKind } from '../../../platform/navigator/page.ts';
import { Router } from '../../../platform/navigator/router.ts';
import { useAnswer } from '../layers/use_answer.ts';
import type { TvSession } from '../session/tv_session.ts';
import { TvPlayback } from './tv_playback.tsx';
import styles from './tv_player_gate.module.css';

export interface TvPlayerScreenProps {
  readonly session: TvSession;
  /** Of the playback before this one. */
  readonly lastClosing: Promise<void>;
}

/** One session on the whole screen, with menus and dialogs of its own over it. */
export function TvPlayerScreen({ session, lastClosing }: TvPlayerScreenProps) {
  // Made once per mount; later props don't change it. The gate keys the screen by session id, so a
  // new session gets a new router.
  const [router] = useState(() => routerFor(session, lastClosing));
  // Places the loader's start as far back on the document's timeline as it had already run. At
  // 5000 with a `loaderFrame` of 1200 the start is 3800, so the motion goes on instead of
  // beginning again.
  const [loaderStart] = useState(
    () => Number(document.timeline.currentTime ?? 0) - session.order.loaderFrame,
  );
  useEffect(() => () => router.dispose(), [router]);
  return (
    <LoaderStartScope value={loaderStart}>
      <NavigatorView router={router} />
    </LoaderStartScope>
  );
}

function routerFor(session: TvSession, lastClosing: Promise<void>): Router {
  const page = () => ({
    kind: instantKind,
    content: <FreeLine lastClosing={lastClosing} session={session} />,
  });
  // The same page also serves as the error page, so an unknown path leads to the playback too.
  return new Router({ routes: [{ path: '/', page }], errorPage: page });
}

/** Accounts often allow one stream: the next one waits until the last has ended. */
function FreeLine({ session, lastClosing }: TvPlayerScreenProps) {
  // The promise itself is the question, so a different one would be waited for anew. The answer is
  // undefined in the first render even if the promise has long been fulfilled.
  const isFree = useAnswer(lastClosing, (closing) => closing.then(() => true));
  if (isFree) return <TvPlayback session={session} />;
  return (
    <div className={styles.waiting}>
      <BrandLoader tone="mono" size="xl" />
    </div>
  );
}
