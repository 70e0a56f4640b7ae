/*
 * Puts the session's own messages over the player: a short notice, and a panel once the playback
 * has ended. It combines two sources, the session's view and the player's view, and redraws when
 * either changes. From the panel the user goes on to the next episode or finishes the session.
 */
import endedIcon from '@material-symbols/svg-400/rounded/check_circle.svg';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../../../player/scaffold/use_player_view.ts';
import type { TvSession } from '../session/tv_session.ts';
import type { TvSessionView } from '../session/tv_session_view.ts';
import styles from './session_layers.module.css';

/**
 * Both buttons of the ended panel share this, so they compete for the focus on equal terms and
 * within the same region as the player's controls.
 */
const FOCUS = { autofocusPriority: 100, focusRegion: 'tv-player-controls' };

interface SessionLayersProps {
  readonly session: TvSession;
  readonly view: TvSessionView;
  readonly player: PlayerScaffoldState;
}

/** What the session itself says, over the player. */
export function SessionLayers({ session, view, player }: SessionLayersProps) {
  const isSearching = usePlayerView(player, 'isNavigationBusy');
  // The failure isn't shown here. Its presence just marks the notice with `data-below-card`, so
  // that the stylesheet can move it.
  const failure = usePlayerView(player, 'failure');
  const { words } = session.order;
  // One notice shows at a time. The request to press back again comes before the session's own
  // notice, and the text about a loading episode shows only when neither of them is there.
  const notice = view.isLeaving ? words['pressBackAgainToExit'] : view.notice;
  const shown = notice ?? (isSearching ? words['episodeLoading'] : undefined);
  return (
    <>
      {view.hasEnded && <EndedLayer session={session} player={player} />}
      {shown && (
        <div className={styles.notice} data-below-card={failure !== undefined} role="status">
          {shown}
        </div>
      )}
    </>
  );
}

function EndedLayer({ session, player }: Pick<SessionLayersProps, 'session' | 'player'>) {
  const { words } = session.order;
  return (
    <div className={styles.question}>
      <OrvyStatePanel
        density="page"
        tone="neutral"
        icon={endedIcon}
        title={words['playbackEndedTitle'] ?? ''}
        primaryAction={{
          ...FOCUS,
          label: words['playNextEpisode'] ?? '',
          focusId: 'ended:next',
          // The panel doesn't close itself here; it goes when `view.hasEnded` is no longer set.
          onPressed: () => void player.episodes.playNextEpisode(),
        }}
        secondaryActions={[
          {
            ...FOCUS,
            label: words['close'] ?? '',
            focusId: 'ended:close',
            // The same reason that `goBackFrom` gives, so both ways out end the session alike.
            onPressed: () => session.finish('userClosed'),
          },
        ]}
      />
    </div>
  );
}
