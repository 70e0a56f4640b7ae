/*
 * Lists the programmes of a channel by day and turns OK on one of them into an action. The panel
 * asks for the programmes, guideDays sorts them under headings, and ProgrammeRow draws them. Two
 * times are at work: the rows follow a clock that goes on by the minute, while a press is judged
 * by the exact time. A replay goes straight to the session's questions, whereas playing the
 * channel closes the panel with the choice.
 */
import { clockProvider } from '../../../core/environment/clock.ts';
import { minuteClockProvider } from '../../../core/environment/minute_clock.ts';
import { timeOfDay } from '../../../core/texts/time_of_day.ts';
import { programmeProgress } from '../../../live/epg/programme_progress.ts';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import type { Layers } from '../../../platform/navigator/router.ts';
import { useProvider } from '../../../platform/providers/react.tsx';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { RightPanel, showRightPanel } from '../layers/right_panel.tsx';
import { useAnswer } from '../layers/use_answer.ts';
import type { GuideProgramme, ListedChannel } from '../session/channel_answers.ts';
import type { LaunchOrder } from '../session/launch_order.ts';
import type { ChosenChannel, TvSession } from '../session/tv_session.ts';
import { guideDays, guideWindow, isInArchive } from './guide_days.ts';
import styles from './guide_panel.module.css';

/** What a channel has shown and will show. OK plays the channel, or what it keeps of the past. */
export function showGuide(
  layers: Layers,
  session: TvSession,
  channel: ListedChannel,
): Promise<ChosenChannel | undefined> {
  return showRightPanel<ChosenChannel>(layers, (close) => (
    <GuidePanel session={session} channel={channel} close={close} />
  ));
}

interface GuidePanelProps {
  readonly session: TvSession;
  readonly channel: ListedChannel;
  readonly close: (chosen?: ChosenChannel) => void;
}

function GuidePanel({ session, channel, close }: GuidePanelProps) {
  const { questions, order } = session;
  const { words } = order;
  const clock = useProvider(clockProvider);
  // The exact time stands in until the minute clock has a value, so the first drawing already has
  // a time to compare with.
  const { value: now = clock() } = useProvider(minuteClockProvider);
  const guide = useAnswer(channel.id, async (id) => {
    // How many days a channel keeps is only known from an answer. The first question therefore
    // reaches from now to the end of tomorrow, and is enough for a channel that keeps nothing.
    // With 7 days, a second one asks for the same end but from 7 times 24 hours ago.
    const { from, to } = guideWindow(now, 0);
    const coming = await questions.guide(id, from, to);
    if (coming.catchupDays === 0) return coming;
    return questions.guide(id, guideWindow(now, coming.catchupDays).from, to);
  });
  // Counts as 0 days until the guide has come. The archive then begins at the given time itself,
  // so no programme of any length that is over fits into it.
  const canReplay = (programme: GuideProgramme, time: Date): boolean =>
    isInArchive(programme, time, guide?.catchupDays ?? 0);
  // The order matters. What hasn't begun does nothing, what is over and kept is replayed, and the
  // rest plays the channel if its row doesn't count as past. Take a row drawn at 20:00 for a
  // programme that ends at 20:00:30, with OK at 20:00:36: with an archive it's replayed, without
  // one the channel plays.
  const play = (programme: GuideProgramme): void => {
    const pressedAt = clock();
    if (programme.start > pressedAt) return;
    if (canReplay(programme, pressedAt)) void questions.playCatchup(channel.id, programme);
    // Its row may still say "LIVE" when it's over.
    else if (programme.end > now) close(session.selectChannel(channel));
  };
  // Undefined while the answer is on its way, which shows neither rows nor the text for an empty
  // guide; that text needs a list that has come and is empty.
  const days = guide && guideDays(guide.programmes, now, words);
  return (
    <RightPanel title={channel.name} hint={days?.length ? words['liveGuideHint'] : undefined}>
      <div className={styles.guide}>
        {days?.length === 0 && <p className={styles.empty}>{words['liveGuideNoProgramsLabel']}</p>}
        {days?.map(({ title, programmes }) => (
          <section key={programmes[0]?.start.getTime()}>
            <h3 className={styles.day}>{title}</h3>
            {programmes.map((programme) => {
              // The beginning counts and the end doesn't. When one programme ends at 20:00 and the
              // next begins then, only the next one is on at 20:00 and asks for the focus.
              const isNow = programme.start <= now && programme.end > now;
              return (
                <TvFocusable
                  key={programme.start.getTime()}
                  region="tv-page"
                  label={`guide:${programme.start.getTime()}`}
                  borderRadius={14}
                  autofocus={isNow}
                  onSelect={() => play(programme)}
                >
                  <ProgrammeRow
                    programme={programme}
                    canReplay={canReplay(programme, now)}
                    now={now}
                    order={order}
                  />
                </TvFocusable>
              );
            })}
          </section>
        ))}
      </div>
    </RightPanel>
  );
}

interface ProgrammeRowProps {
  readonly programme: GuideProgramme;
  /**
   * Judged at the same time as the row itself. A replay needs an end that has passed and "LIVE"
   * one that hasn't, so the two tags don't meet in a row.
   */
  readonly canReplay: boolean;
  readonly now: Date;
  readonly order: LaunchOrder;
}

function ProgrammeRow({ programme, canReplay, now, order }: ProgrammeRowProps) {
  const { words, wishes } = order;
  const { title, start, end, description } = programme;
  const isNow = start <= now && end > now;
  // Undefined means no bar at all. It's compared with undefined below because a progress of 0,
  // right at the beginning, should still show one.
  const progress = isNow ? programmeProgress(start, end, now) : undefined;
  return (
    <div className={styles.row} data-time={end <= now ? 'past' : isNow ? 'now' : 'future'}>
      <time className={styles.time}>{timeOfDay(start, wishes.interfaceLanguage)}</time>
      <div className={styles.texts}>
        <p className={styles.title}>{title}</p>
        {description && <p className={styles.description}>{description}</p>}
        {progress !== undefined && <SlimProgressBar value={progress} />}
      </div>
      {canReplay && <span className={styles.tag}>{words['liveGuideCatchup']}</span>}
      {isNow && <span className={styles.live}>{words['liveLabel']}</span>}
    </div>
  );
}
