/*
 * Builds the options of a running channel as one column of focusable rows in a right panel. Rows
 * that do something once close the panel before they work, while rows that choose a track or a
 * video fit act on the player and leave it open. What is selected is read from the player through
 * hooks, so the check mark follows the choice. The texts come partly from the words of the
 * session's order and partly from the app's own translations.
 */
import checkIcon from '@material-symbols/svg-400/rounded/check.svg';
import type { ReactNode } from 'react';
import { DefaultVideoFit } from '../../../core/settings/setting_choices.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import type { Layers } from '../../../platform/navigator/router.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import { useTrackEntries } from '../../../player/scaffold/tracks/use_track_entries.ts';
import { usePlayerView } from '../../../player/scaffold/use_player_view.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import type { TvSession } from '../session/tv_session.ts';
import styles from './options_panel.module.css';
import { RightPanel, showRightPanel } from './right_panel.tsx';

/** All that can be chosen of a channel besides the channel itself. */
export async function showOptions(
  layers: Layers,
  session: TvSession,
  player: PlayerScaffoldState,
): Promise<void> {
  // The panel has no result, so awaiting it just tells the caller when it has closed.
  await showRightPanel(layers, (close) => (
    <OptionsPanel session={session} player={player} close={close} />
  ));
}

interface OptionsPanelProps {
  readonly session: TvSession;
  readonly player: PlayerScaffoldState;
  readonly close: () => void;
}

/**
 * A group appears only where it offers something. Audio needs two tracks, since a single one
 * leaves nothing to choose, but one subtitle entry is enough. The row for another source needs at
 * least one alternate in the session.
 */
function OptionsPanel({ session, player, close }: OptionsPanelProps) {
  const { words, wishes } = session.order;
  const texts = lookupOrvyL10n(wishes.interfaceLanguage);
  const { audio, subtitles } = useTrackEntries(player, texts);
  const videoFit = usePlayerView(player, 'videoFit');
  const { tracks, sources, liveDrift } = player;
  // Wraps the work of a row that acts once. The panel is closed first, so that whatever the work
  // brings up doesn't start beneath an open panel.
  const closeFor = (work: () => void) => () => {
    close();
    work();
  };
  return (
    <RightPanel title={words['liveOptionsTitle'] ?? ''}>
      <div className={styles.options}>
        <Option
          label={words['liveBackToLive'] ?? ''}
          autofocus
          onSelect={closeFor(() => liveDrift.catchUpToLiveEdge())}
        />
        {session.alternates.length > 0 && (
          <Option
            label={words['playerChangeSource'] ?? ''}
            onSelect={closeFor(() => sources.tryAnotherSource())}
          />
        )}
        {audio.length > 1 && (
          <Choice title={words['liveOptionsAudio']}>
            {audio.map((track) => (
              <Option
                {...track}
                key={track.id}
                onSelect={() => tracks.selectAudioTrack(track.id)}
              />
            ))}
          </Choice>
        )}
        {subtitles.length > 0 && (
          <Choice title={words['liveOptionsSubtitles']}>
            {subtitles.map((track) => (
              <Option
                {...track}
                key={track.id}
                onSelect={() => tracks.selectSubtitleTrack(track.id)}
              />
            ))}
          </Choice>
        )}
        <Choice title={words['liveOptionsVideoFit']}>
          {DefaultVideoFit.values.map((fit) => (
            <Option
              key={fit}
              label={texts.playerControls[fit]}
              isSelected={fit === videoFit}
              onSelect={() => player.setVideoFit(fit)}
            />
          ))}
        </Choice>
      </div>
    </RightPanel>
  );
}

/**
 * Groups rows that exclude one another. The `radiogroup` role belongs with the `radio` role that
 * Option takes when it is given `isSelected`.
 */
function Choice({ title, children }: { title: string | undefined; children: ReactNode }) {
  return (
    <section role="radiogroup" aria-label={title}>
      <h3 className={styles.title}>{title}</h3>
      {children}
    </section>
  );
}

/**
 * Track entries are spread straight into these props, so their field names have to match the ones
 * here.
 */
interface OptionProps {
  readonly label: string;
  readonly detail?: string;
  /** Left out for what only does something. */
  readonly isSelected?: boolean;
  readonly autofocus?: boolean;
  readonly onSelect: () => void;
}

/**
 * `isSelected` has three states. Undefined makes a plain row without a role, false an unchecked
 * radio and true a checked one with the icon. Passing false for a row that just acts would
 * announce it as a choice. The label also forms the focus label, for example `options:Stereo`.
 */
function Option({ label, detail, isSelected, autofocus, onSelect }: OptionProps) {
  return (
    <TvFocusable
      region="tv-page"
      label={`options:${label}`}
      role={isSelected === undefined ? undefined : 'radio'}
      isChecked={isSelected}
      borderRadius={14}
      autofocus={autofocus}
      onSelect={onSelect}
    >
      <div className={styles.option}>
        <span className={styles.label}>{label}</span>
        {detail && <span className={styles.detail}>{detail}</span>}
        {isSelected && <Icon image={checkIcon} size={20} />}
      </div>
    </TvFocusable>
  );
}
