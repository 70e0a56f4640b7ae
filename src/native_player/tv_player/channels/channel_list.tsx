import guideIcon from '@material-symbols/svg-400/rounded/calendar_month.svg';
import moreIcon from '@material-symbols/svg-400/rounded/chevron_right.svg';
import starIcon from '@material-symbols/svg-400/rounded/star-fill.svg';
import {
  type CSSProperties,
  type KeyboardEvent,
  useDeferredValue,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { enterAt } from '../../../live/picker/panel/enter_at.ts';
import { firstToChoose } from '../../../live/picker/panel/first_to_choose.ts';
import { ChannelLogoBox } from '../../../live/views/channel_logo_box.tsx';
import { ChannelName } from '../../../live/views/channel_name.tsx';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import { Address } from '../../../platform/address/address.ts';
import type { Layers } from '../../../platform/navigator/router.ts';
import { remoteKeyOf } from '../../../tv_focus/keys/remote_key.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { ChosenChannel, TvSession } from '../session/tv_session.ts';
import styles from './channel_list.module.css';
import { showGuide } from './guide_panel.tsx';
import { scrollToMiddle } from './scroll_to_middle.ts';

/** More than are in sight, to both sides of the first that gets the focus. */
const ROWS_AT_ONCE = 10;

interface ChannelListProps {
  readonly layers: Layers;
  readonly session: TvSession;
  readonly channels: readonly ListedChannel[];
  /** Zapping stays among its channels. */
  readonly groupId?: string;
  /** How many its group has, of which a list may show a part only. */
  readonly total?: number;
  /** Whether the present channel, or the first, gets the focus; yes by default. */
  readonly autofocus?: boolean;
  readonly onFavoriteChanged?: () => void;
  readonly close: (chosen?: ChosenChannel) => void;
}

/** Channels with what they show now. OK plays one, OK held makes it a favourite, Right opens its guide. */
export function ChannelList(props: ChannelListProps) {
  const { layers, session, channels, groupId, total = 0, autofocus = true } = props;
  const { onFavoriteChanged, close } = props;
  const { questions, order } = session;
  const [changed, setChanged] = useState<ReadonlyMap<string, boolean>>(new Map());
  const toggle = async ({ id }: ListedChannel): Promise<void> => {
    const isFavorite = await questions.toggleFavorite(id);
    setChanged((known) => new Map(known).set(id, isFavorite));
    onFavoriteChanged?.();
  };
  const openGuide = async (event: KeyboardEvent, channel: ListedChannel): Promise<void> => {
    if (remoteKeyOf(event.nativeEvent) !== 'right') return;
    event.stopPropagation();
    // Still held from opening the list.
    if (event.repeat) return;
    const chosen = await showGuide(layers, session, channel);
    if (chosen) close(chosen);
  };
  const texts = lookupOrvyL10n(order.wishes.interfaceLanguage);
  const first = firstToChoose(channels, ({ isCurrent }) => isCurrent);
  // The other rows come when nothing waits: all at once would hold up a slow device.
  const isWhole = useDeferredValue(true, false);
  const start = isWhole ? 0 : Math.max(first - ROWS_AT_ONCE, 0);
  const end = isWhole ? channels.length : first + ROWS_AT_ONCE;
  const list = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // It begins there: on a long way the heights of hidden rows would turn out to be others.
    scrollToMiddle(list.current, list.current?.querySelector('[data-first=true]'));
  }, []);
  useLayoutEffect(() => {
    // At once, or a lost focus goes to what stands above the list.
    if (autofocus) firstChannelIn(list.current)?.focus({ preventScroll: true });
  }, [autofocus]);
  return (
    <div
      ref={list}
      className={styles.list}
      onFocus={(event) => enterAt(event, firstChannelIn(event.currentTarget))}
    >
      {start > 0 && <div className={styles.before} style={{ '--rows': start } as CSSProperties} />}
      {channels.slice(start, end).map((channel, index) => {
        const distance = Math.abs(start + index - first);
        return (
          <div
            key={channel.id}
            className={styles.slot}
            data-first={distance === 0}
            data-near={distance <= ROWS_AT_ONCE}
            onKeyDown={(event) => void openGuide(event, channel)}
          >
            <TvFocusable
              region="tv-page"
              label={`channels:${channel.id}`}
              borderRadius={14}
              onSelect={() => close(session.selectChannel(channel, groupId))}
              onLongPress={() => void toggle(channel)}
            >
              <ChannelRow
                channel={channel}
                words={order.words}
                isFavorite={changed.get(channel.id) ?? channel.isFavorite}
              />
            </TvFocusable>
          </div>
        );
      })}
      {channels.length > 0 && total > channels.length && (
        <p className={styles.cut}>{texts.channels.partOnly(channels.length, total)}</p>
      )}
    </div>
  );
}

/** Where a remote enters the list: at the channel that plays, else at the first one. */
export function firstChannelIn(panel: Element | null): HTMLElement | null | undefined {
  return panel?.querySelector<HTMLElement>('[data-first=true] > [tabindex]');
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
          <ChannelName name={name} />
          <span className={styles.number}>{number}</span>
        </p>
        {nowTitle && <p className={styles.now}>{nowTitle}</p>}
        {nowProgress !== undefined && <SlimProgressBar value={nowProgress} />}
        {nextTitle && (
          <p className={styles.next}>{words['liveNextTemplate']?.replace('{title}', nextTitle)}</p>
        )}
        <span className={styles.guide}>
          <Icon image={guideIcon} size={18} />
          <Icon image={moreIcon} size={18} />
        </span>
      </div>
      {isFavorite && (
        <span role="img" aria-label={words['liveFavoriteLabel']} className={styles.star}>
          <Icon image={starIcon} size={18} />
        </span>
      )}
    </div>
  );
}
