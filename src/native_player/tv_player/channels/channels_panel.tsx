/*
 * Lets the viewer browse groups of channels and choose one to play, in a panel at the right of the
 * screen. The opening answer brings the groups and the channels of the active one; choosing
 * another group asks for its channels, and the former ones stay until these have come. A new
 * minute renews only the programmes in the rows, and a changed star asks for the groups again.
 * Search, history and guide open over this panel, and a choice made there closes it as well. All
 * of it ends in the one close function, whose value showChannels waits for.
 */
import guideIcon from '@material-symbols/svg-400/rounded/calendar_month.svg';
import historyIcon from '@material-symbols/svg-400/rounded/history.svg';
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import starIcon from '@material-symbols/svg-400/rounded/star-fill.svg';
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { minuteClockProvider } from '../../../core/environment/minute_clock.ts';
import { enterAt } from '../../../live/picker/panel/enter_at.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { WidestWord } from '../../../orvy_design/text/widest_word.tsx';
import type { Layers } from '../../../platform/navigator/router.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { remoteKeyOf } from '../../../tv_focus/keys/remote_key.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { PanelButton } from '../layers/panel_button.tsx';
import { RightPanel, showRightPanel } from '../layers/right_panel.tsx';
import { useAnswer } from '../layers/use_answer.ts';
import type { AppQuestions } from '../session/app_questions.ts';
import type { ChannelGroup, ListedChannel } from '../session/channel_answers.ts';
import type { ChosenChannel, TvSession } from '../session/tv_session.ts';
import { ChannelList, firstChannelIn } from './channel_list.tsx';
import styles from './channels_panel.module.css';
import { showGuide } from './guide_panel.tsx';
import { showHistory } from './history_panel.tsx';
import { scrollToMiddle } from './scroll_to_middle.ts';
import { showSearch } from './search_panel.tsx';

/** Lets the viewer choose a channel; none when the list is closed without, or the present one was chosen. */
export async function showChannels(
  layers: Layers,
  session: TvSession,
): Promise<PlaybackRequest | undefined> {
  const chosen = await showRightPanel<ChosenChannel>(layers, (close) => (
    <ChannelsPanel layers={layers} session={session} close={close} />
  ));
  return chosen?.request;
}

interface ChannelsPanelProps {
  readonly layers: Layers;
  readonly session: TvSession;
  readonly close: (chosen?: ChosenChannel) => void;
}

function ChannelsPanel({ layers, session, close }: ChannelsPanelProps) {
  const { order, questions } = session;
  const { words } = order;
  const opening = useAnswer('opening', () =>
    // The buttons above serve without them, too.
    openingList(questions).catch(() => ({ groups: [], groupId: '', channels: [] })),
  );
  // Undefined until the viewer chooses a group. Until then the opening answer says which group is
  // marked.
  const [chosenId, setChosenId] = useState<string>();
  // Without a chosen id this answers undefined, and the line below falls back to the opening
  // channels. Choosing the group that was open at first asks for it anew, so the list is then no
  // longer the opening one and doesn't take the focus.
  const other = useAnswer(chosenId, async (id) => id && channelsOf(questions, id));
  const shown = other || opening;
  const { value: minute } = useProvider(minuteClockProvider);
  // Asks again for the group that is shown, not for the chosen one, whose channels may still be on
  // their way. An answer left over from another group does little harm: it is matched by channel
  // id, and rows it doesn't know keep their own programmes.
  const latest = useAnswer(minute, async () => shown && channelsOf(questions, shown.groupId));
  // Counts changes of stars merely to have a new key for the question below. At 0 nothing is
  // asked, since the opening answer already holds the groups.
  const [starCount, setStarCount] = useState(0);
  // The group of favourites comes, goes and grows.
  const newGroups = useAnswer(starCount, async (count) =>
    count > 0 ? (await questions.groups()).groups : undefined,
  );
  // The groups of the opening stay in place until newer ones have come, so the list doesn't vanish
  // after a star was changed.
  const groups = newGroups ?? opening?.groups ?? [];
  // Looked for in the opening channels only, so the guide button stays while the viewer goes
  // through other groups. When the opening group has no present channel, there is no such button.
  const playing = opening?.channels.find(({ isCurrent }) => isCurrent);

  /** The other lists lie over this one, and what is chosen there closes both. */
  const openOver = async (show: typeof showHistory): Promise<void> => {
    // Undefined means that the upper list was closed without a choice; this panel then stays open
    // below it.
    const chosen = await show(layers, session);
    if (chosen) close(chosen);
  };
  return (
    <RightPanel
      title={words['liveChannelsTitle'] ?? ''}
      hint={words['liveBrowseHint']}
      actions={
        // Before the channels a quick OK would be theirs.
        opening && (
          <>
            <PanelButton
              icon={searchIcon}
              text={words['liveSearchLabel'] ?? ''}
              autofocus={opening.channels.length === 0}
              onPressed={() => void openOver(showSearch)}
            />
            <PanelButton
              icon={historyIcon}
              text={words['liveHistoryTitle'] ?? ''}
              onPressed={() => void openOver(showHistory)}
            />
            {playing && (
              <PanelButton
                icon={guideIcon}
                text={words['liveGuideButtonLabel'] ?? ''}
                onPressed={() => void openOver((...over) => showGuide(...over, playing))}
              />
            )}
          </>
        )
      }
    >
      {opening && groups.length > 0 && (
        <GroupList
          groups={groups}
          chosenId={chosenId ?? opening.groupId}
          shownId={shown?.groupId}
          onChosen={setChosenId}
        />
      )}
      {shown && (
        // Another group begins at its top.
        <ChannelList
          key={shown.groupId}
          groupId={shown.groupId}
          channels={withProgrammesOf(shown.channels, latest?.channels)}
          total={groups.find(({ id }) => id === shown.groupId)?.channelCount}
          // Who looks through the groups stays among them.
          autofocus={shown === opening}
          onFavoriteChanged={() => setStarCount((count) => count + 1)}
          layers={layers}
          session={session}
          close={close}
        />
      )}
    </RightPanel>
  );
}

/**
 * One question after the other, as the channels need the id of a group. Without an active group
 * the first one counts, and without any group the id is '': then no channels are asked for and the
 * list is empty. A failure of either question rejects the whole.
 */
async function openingList(questions: AppQuestions) {
  const { groups, activeGroupId = groups[0]?.id ?? '' } = await questions.groups();
  return { groups, ...(await channelsOf(questions, activeGroupId)) };
}

/**
 * Keeps the id beside its channels, so that the panel can tell whose channels it shows while
 * another group is already chosen.
 */
async function channelsOf(questions: AppQuestions, groupId: string) {
  return { groupId, channels: groupId === '' ? [] : await questions.channels(groupId) };
}

/** The rows and their stars stay as they are under a remote: only what the channels show goes on. */
function withProgrammesOf(
  channels: readonly ListedChannel[],
  latest: readonly ListedChannel[] = [],
): readonly ListedChannel[] {
  // With rows A and B and a later answer of B and C, the result is still A and B: A as it was, B
  // with its new programme, and no C. Should an id come twice in the later answer, its last entry
  // counts.
  const latestById = new Map(latest.map((channel) => [channel.id, channel]));
  return channels.map((channel) => {
    // Only these three fields are taken over. When the later entry has no title for one of them,
    // undefined replaces the old title, so a programme that is over doesn't linger.
    const { nowTitle, nextTitle, nowProgress } = latestById.get(channel.id) ?? channel;
    return { ...channel, nowTitle, nextTitle, nowProgress };
  });
}

interface GroupListProps {
  readonly groups: readonly ChannelGroup[];
  /**
   * Changes at once when a group is chosen, and with it the mark in the list, even before any
   * channel of that group has come.
   */
  readonly chosenId: string;
  /** Whose channels stand beside it: the last one's until those of the chosen group have come. */
  readonly shownId: string | undefined;
  readonly onChosen: (id: string) => void;
}

function GroupList({ groups, chosenId, shownId, onChosen }: GroupListProps) {
  /** Right leads into the channels of the group it is pressed on, and of no other. */
  const goRight = (event: KeyboardEvent, id: string): void => {
    // Other keys pass untouched, so that up, down and left keep their usual effect.
    if (remoteKeyOf(event.nativeEvent) !== 'right') return;
    // Stopping the event keeps the focus on this group. Otherwise the key would go on to handlers
    // further up, which could move it into the channels of the former group.
    if (id !== shownId) {
      event.stopPropagation();
      // A held key sends repeats. They are swallowed like the first press, but don't choose the
      // group again.
      if (!event.repeat) onChosen(id);
      return;
    }
    // The channels are no part of the group list but stand beside it, so the search begins at the
    // dialog around both.
    const channel = firstChannelIn(event.currentTarget.closest('[role=dialog]'));
    // From a group without any it goes to the buttons above, which may be nearer than the channels.
    if (!channel) return;
    event.stopPropagation();
    channel.focus();
  };
  const list = useRef<HTMLDivElement>(null);
  // Runs once, before the list is first painted, so it appears already scrolled. The panel mounts
  // it only when the groups are there, so the checked one can be found. Groups chosen later don't
  // scroll it this way.
  useLayoutEffect(
    () => scrollToMiddle(list.current, list.current?.querySelector('[aria-checked=true]')),
    [],
  );
  return (
    <div
      ref={list}
      className={styles.groups}
      onFocus={(event) => enterAt(event, event.currentTarget.querySelector('[aria-checked=true]'))}
    >
      <WidestWord texts={groups.map(({ title }) => title)} className={styles.widestWord} />
      {groups.map(({ id, title, countLabel, isFavorites }) => (
        <div key={id} className={styles.slot} onKeyDown={(event) => goRight(event, id)}>
          <TvFocusable
            region="tv-page"
            label={`groups:${id}`}
            role="radio"
            isChecked={id === chosenId}
            borderRadius={12}
            onSelect={() => onChosen(id)}
          >
            <div className={styles.group}>
              <p className={styles.groupTitle}>
                {isFavorites && <Icon image={starIcon} size={14} className={styles.star} />}
                {title}
              </p>
              <p className={styles.count}>{countLabel}</p>
            </div>
          </TvFocusable>
        </div>
      ))}
    </div>
  );
}
