/*
 * Frames the picker as a dialog and decides what a pick leads to. `PickerBody` reports picks to
 * `pick`, which either closes with the selection or, if there is a handler, lets `play` mark the
 * channel and wait for the answer while the panel stays. Beside that, a listener on the search
 * query of the header can close the panel at any time.
 */
import closeIcon from '@material-symbols/svg-400/rounded/close.svg';
import { useEffect, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { IconButton } from '../../../orvy_design/controls/icon_button.tsx';
import { useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { liveSearchQueryProvider } from '../../channels/live_search_query.ts';
import type { LiveChannelSelection } from '../live_channel_selection.ts';
import styles from './live_channel_picker_panel.module.css';
import { PickerBody } from './picker_body.tsx';

/** Answers whether the pick is played. */
export type PickHandler = (selection: LiveChannelSelection) => Promise<boolean>;

interface LiveChannelPickerPanelProps {
  readonly currentChannelId?: string;
  readonly initialGroupKey?: string;
  readonly onPicked?: PickHandler;
  readonly onClose: (selection?: LiveChannelSelection) => void;
}

/** Groups and their channels, beside a picture that stays in sight. */
export function LiveChannelPickerPanel(props: LiveChannelPickerPanelProps) {
  const { initialGroupKey, onPicked, onClose } = props;
  const { channels, common } = useTexts();
  const isTv = useIsTvLayout();
  const providers = useProviders();
  useEffect(
    () =>
      // What a search in the header finds would lie behind the panel. A TV has no such results.
      providers.listen(
        liveSearchQueryProvider,
        (query) => {
          // Off a TV the listener also runs at once, so a panel that opens during a search closes
          // again.
          if (query.trim() !== '') onClose();
        },
        { immediate: !isTv },
      ),
    [providers, onClose, isTv],
  );
  // The prop only gives the first mark; afterwards the picks made here move it.
  const [currentId, setCurrentId] = useState(props.currentChannelId);
  const play = async (selection: LiveChannelSelection, handler: PickHandler): Promise<void> => {
    const { id } = selection.channel;
    setCurrentId(id);
    // A handler that throws in its promise counts as not played.
    const isPlayed = await handler(selection).catch(() => false);
    // Unless another one was picked meanwhile.
    if (!isPlayed) setCurrentId((present) => (present === id ? currentId : present));
  };
  const pick = (selection: LiveChannelSelection): void => {
    if (!onPicked) onClose(selection);
    else if (selection.channel.id === currentId) onClose();
    else void play(selection, onPicked);
  };
  return (
    <section className={styles.panel} role="dialog" aria-label={channels.channels}>
      <header className={styles.header}>
        <h2 className={styles.title}>{channels.channels}</h2>
        {!isTv && <IconButton icon={closeIcon} label={common.close} onPressed={() => onClose()} />}
      </header>
      <PickerBody currentChannelId={currentId} initialGroupKey={initialGroupKey} onPick={pick} />
    </section>
  );
}
