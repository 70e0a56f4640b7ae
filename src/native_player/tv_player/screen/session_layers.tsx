import endedIcon from '@material-symbols/svg-400/rounded/check_circle.svg';
import errorIcon from '@material-symbols/svg-400/rounded/error-fill.svg';
import type { KeyboardEvent, ReactNode } from 'react';
import {
  OrvyStatePanel,
  type OrvyStatePanelProps,
} from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { digitOfKey } from '../../../player/keys/digit_of_key.ts';
import { ChannelDigits } from '../../../player/layers/live_layers.tsx';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import { usePlayerView } from '../../../player/scaffold/use_player_view.ts';
import type { TvSession } from '../session/tv_session.ts';
import type { TvSessionView } from '../session/tv_session_view.ts';
import styles from './session_layers.module.css';
import { useChannelDigits } from './use_channel_digits.ts';

const FOCUS = { autofocusPriority: 100, focusRegion: 'tv-player-controls' };

interface SessionLayersProps {
  readonly session: TvSession;
  readonly view: TvSessionView;
  readonly player: PlayerScaffoldState;
}

/** What the session itself says, over the player. */
export function SessionLayers({ session, view, player }: SessionLayersProps) {
  const isSearching = usePlayerView(player, 'isNavigationBusy');
  const { words } = session.order;
  const notice = view.isLeaving ? words['pressBackAgainToExit'] : view.notice;
  const shown = notice ?? (isSearching ? words['episodeLoading'] : undefined);
  return (
    <>
      {view.hasEnded && <EndedLayer session={session} player={player} />}
      {shown && (
        <div className={styles.notice} role="status">
          {shown}
        </div>
      )}
    </>
  );
}

function EndedLayer({ session, player }: Pick<SessionLayersProps, 'session' | 'player'>) {
  const { words } = session.order;
  return (
    <Question
      tone="neutral"
      icon={endedIcon}
      title={words['playbackEndedTitle'] ?? ''}
      primaryAction={{
        ...FOCUS,
        label: words['playNextEpisode'] ?? '',
        focusId: 'ended:next',
        onPressed: () => void player.episodes.playNextEpisode(),
      }}
      secondaryActions={[
        {
          ...FOCUS,
          label: words['close'] ?? '',
          focusId: 'ended:close',
          onPressed: () => session.finish('userClosed'),
        },
      ]}
    />
  );
}

interface HeldChannelProps {
  readonly session: TvSession;
  readonly onRetry: () => void;
  readonly onChannels: () => void;
  /** For the keys that lead to the next channel, and to the one before. */
  readonly onZap: (direction: 1 | -1) => void;
  readonly onNumber: (number: number) => void;
}

/** In the place of a channel that failed last time: it is not opened unasked. */
export function HeldChannel({ session, onRetry, onChannels, onZap, onNumber }: HeldChannelProps) {
  const { words } = session.order;
  const [digits, enterDigit] = useChannelDigits(session.order.request, onNumber);
  const zap = ({ nativeEvent }: KeyboardEvent): void => {
    const { key, repeat } = nativeEvent;
    if (repeat) return;
    const digit = digitOfKey(nativeEvent);
    if (digit !== undefined) enterDigit(digit);
    if (key === 'ChannelUp') onZap(1);
    if (key === 'ChannelDown') onZap(-1);
  };
  return (
    <>
      <Question
        onKeyDown={zap}
        tone="error"
        icon={errorIcon}
        title={words['playerErrorTitle'] ?? ''}
        message={words['playerErrorLastAttempt']}
        primaryAction={{
          ...FOCUS,
          label: words['retry'] ?? '',
          focusId: 'held:retry',
          onPressed: onRetry,
        }}
        secondaryActions={[
          {
            ...FOCUS,
            label: words['liveChannelsTitle'] ?? '',
            focusId: 'held:channels',
            onPressed: onChannels,
          },
        ]}
      />
      <ChannelDigits digits={digits} />
    </>
  );
}

type QuestionProps = Omit<Extract<OrvyStatePanelProps, { title: string }>, 'density'> & {
  readonly onKeyDown?: (event: KeyboardEvent) => void;
};

function Question({ onKeyDown, ...props }: QuestionProps): ReactNode {
  return (
    <div className={styles.question} onKeyDown={onKeyDown}>
      <OrvyStatePanel {...props} density="page" />
    </div>
  );
}
