/*
 * Asks the session for its history once the panel stands, and hands the channels to a ChannelList.
 * That list gets the panel's `close`, so a channel passed to it becomes the result of
 * `showHistory`; closing without one gives undefined.
 */
import type { Layers } from '../../../platform/navigator/router.ts';
import { RightPanel, showRightPanel } from '../layers/right_panel.tsx';
import { useAnswer } from '../layers/use_answer.ts';
import type { ChosenChannel, TvSession } from '../session/tv_session.ts';
import { ChannelList } from './channel_list.tsx';

/** The channels watched last. */
export function showHistory(
  layers: Layers,
  session: TvSession,
): Promise<ChosenChannel | undefined> {
  return showRightPanel<ChosenChannel>(layers, (close) => (
    <HistoryPanel layers={layers} session={session} close={close} />
  ));
}

interface HistoryPanelProps {
  readonly layers: Layers;
  readonly session: TvSession;
  readonly close: (chosen?: ChosenChannel) => void;
}

function HistoryPanel({ layers, session, close }: HistoryPanelProps) {
  const { questions, order } = session;
  // The question is a constant, so it is asked once for each opening. Until the answer comes
  // `channels` is undefined, and the panel shows just its title and hint.
  const channels = useAnswer('history', () => questions.history());
  return (
    <RightPanel title={order.words['liveHistoryTitle'] ?? ''} hint={order.words['liveSearchHint']}>
      {channels && (
        <ChannelList layers={layers} session={session} channels={channels} close={close} />
      )}
    </RightPanel>
  );
}
