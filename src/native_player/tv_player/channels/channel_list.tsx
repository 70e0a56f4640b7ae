import starIcon from '@material-symbols/svg-400/rounded/star-fill.svg';
import { useState } from 'react';
import { ChannelLogoBox } from '../../../live/views/channel_logo_box.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import { Address } from '../../../platform/address/address.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import styles from './channel_list.module.css';

interface ChannelListProps {
  readonly session: TvSession;
  readonly channels: readonly ListedChannel[];
  readonly onPicked: (channel: ListedChannel) => void;
  readonly onFocused?: (channel: ListedChannel) => void;
  /** Whether the present channel, or the first, gets the focus; yes by default. */
  readonly autofocus?: boolean;
}

/** Channels with what they show now. OK plays one, OK held makes it a favourite. */
export function ChannelList(props: ChannelListProps) {
  const { session, channels, onPicked, onFocused, autofocus = true } = props;
  const [changed, setChanged] = useState<ReadonlyMap<string, boolean>>(new Map());
  const toggle = async ({ id }: ListedChannel): Promise<void> => {
    const isFavorite = await session.questions.toggleFavorite(id);
    setChanged((known) => new Map(known).set(id, isFavorite));
  };
  const hasCurrent = channels.some(({ isCurrent }) => isCurrent);
  return (
    <div className={styles.list}>
      {channels.map((channel, index) => {
        const isFirst = hasCurrent ? channel.isCurrent : index === 0;
        return (
          <TvFocusable
            key={channel.id}
            region="tv-overlay"
            label={`channels:${channel.id}`}
            borderRadius={14}
            autofocus={autofocus && isFirst}
            isEntryPoint={isFirst}
            onFocusChange={(hasFocus) => hasFocus && onFocused?.(channel)}
            onSelect={() => onPicked(channel)}
            onLongPress={() => void toggle(channel)}
          >
            <ChannelRow
              channel={channel}
              words={session.order.words}
              isFavorite={changed.get(channel.id) ?? channel.isFavorite}
            />
          </TvFocusable>
        );
      })}
    </div>
  );
}

interface ChannelRowProps {
  readonly channel: ListedChannel;
  readonly isFavorite: boolean;
  readonly words: Readonly<Record<string, string>>;
}

function ChannelRow({ channel, isFavorite, words }: ChannelRowProps) {
  const { name, number, logoUrl = '', nowTitle, nextTitle, nowProgress, isCurrent } = channel;
  const logo = logoUrl ? Address.parse(logoUrl) : undefined;
  return (
    <div className={styles.row} aria-current={isCurrent}>
      <ChannelLogoBox channel={{ name, logoUrl: logo }} size={42} />
      <div className={styles.texts}>
        <p className={styles.name}>
          <span className={styles.nameText}>{name}</span>
          {number !== undefined && <span className={styles.number}>{number}</span>}
        </p>
        {nowTitle && <p className={styles.now}>{nowTitle}</p>}
        {nowProgress !== undefined && <SlimProgressBar value={nowProgress} />}
        {nextTitle && (
          <p className={styles.next}>{words['liveNextTemplate']?.replace('{title}', nextTitle)}</p>
        )}
      </div>
      {isFavorite && (
        <span role="img" aria-label={words['liveFavoriteLabel']}>
          <Icon image={starIcon} size={18} className={styles.star} />
        </span>
      )}
    </div>
  );
}
