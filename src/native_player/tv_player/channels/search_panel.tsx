/*
 * Turns typed text into a list of channels, in a panel at the right. The field follows `text` at
 * once, while the search follows `query`, the settled text, so that not every key press asks the
 * session. A channel handed to `close` by the list becomes the result of `showSearch`.
 */
import { useState } from 'react';
import { useSettledText } from '../../../core/environment/use_settled_text.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { OrvyTextField } from '../../../orvy_design/text_field/orvy_text_field.tsx';
import type { Layers } from '../../../platform/navigator/router.ts';
import { RightPanel, showRightPanel } from '../layers/right_panel.tsx';
import { useAnswer } from '../layers/use_answer.ts';
import type { ChosenChannel, TvSession } from '../session/tv_session.ts';
import { ChannelList } from './channel_list.tsx';
import styles from './search_panel.module.css';

const TYPING_PAUSE_MS = 250;

/** Finds channels of all groups by their names. */
export function showSearch(layers: Layers, session: TvSession): Promise<ChosenChannel | undefined> {
  return showRightPanel<ChosenChannel>(layers, (close) => (
    <SearchPanel layers={layers} session={session} close={close} />
  ));
}

interface SearchPanelProps {
  readonly layers: Layers;
  readonly session: TvSession;
  readonly close: (chosen?: ChosenChannel) => void;
}

function SearchPanel({ layers, session, close }: SearchPanelProps) {
  const { questions, order } = session;
  const [text, setText] = useState('');
  const query = useSettledText(text, TYPING_PAUSE_MS);
  // `useAnswer` keeps the last answer while the next is on its way. The answer therefore carries
  // the text it belongs to, so that old channels can be told from current ones.
  const found = useAnswer(query, async (typed) => ({
    query: typed,
    channels: await questions.search(typed),
  }));
  const { channels = [] } = found ?? {};
  // No match is claimed just for the text now in the field. If "art" found nothing and "arte" is
  // typed, `found.query` is still "art", so the message goes until "arte" is answered too. Blank
  // text never counts as a failed search.
  const hasNone = found?.query === text && text.trim() !== '' && channels.length === 0;
  const title = order.words['liveSearchLabel'] ?? '';
  return (
    <RightPanel title={title} hint={order.words['liveSearchHint']}>
      <div className={styles.search}>
        <div className={styles.field}>
          <OrvyTextField value={text} onChanged={setText} hint={title} autofocus />
        </div>
        {hasNone && (
          <p className={styles.none} role="status">
            {lookupOrvyL10n(order.wishes.interfaceLanguage).search.noMatch}
          </p>
        )}
        <ChannelList
          layers={layers}
          session={session}
          channels={channels}
          autofocus={false}
          close={close}
        />
      </div>
    </RightPanel>
  );
}
