/*
 * Lets a remote choose a track from a menu that hangs on its button. TrackMenu opens the menu with
 * the entries it was given, waits for the id with which an item closes it, and hands that id to
 * onSelected. The menu itself changes no track; it only reports the choice. Button and items are
 * drawn by small components that keep no state.
 */
import checkIcon from '@material-symbols/svg-400/rounded/check.svg';
import { useState } from 'react';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { showAnchoredMenu } from '../../../orvy_design/panels/anchored_menu.tsx';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import { TvTappable } from '../../../tv_focus/tv_tappable.tsx';
import type { LayerProps } from '../../scaffold/layer_props.ts';
import { NO_TRACK } from '../../scaffold/tracks/choose_tracks.ts';
import type { TrackEntry } from '../../scaffold/tracks/use_track_entries.ts';
import type { TrackButton } from '../use_track_buttons.ts';
import styles from './track_menu.module.css';

/** A button that opens the list of its tracks. */
export function TrackMenu(props: LayerProps & TrackButton) {
  const { player, inputs, icon, label, focusKey, isActive, entries, onSelected } = props;
  // Made once by the initializer, so every render uses the same node and the menu finds the
  // element it is anchored to. A focusKey that changes later does not reach the node.
  const [button] = useState(() => new ElementFocusNode(focusKey));
  const open = async (): Promise<void> => {
    const menu = showAnchoredMenu<string>(inputs.layers, button.element, (close) => (
      <TrackMenuItems entries={entries} onSelected={close} />
    ));
    // The menu's promise goes through keepControlsWhile, which hands back the chosen id.
    const chosen = await player.controls.keepControlsWhile(menu);
    // Only undefined stands for a menu closed without a choice. The id NO_TRACK is a choice like
    // the others and is passed on.
    if (chosen !== undefined) onSelected(chosen);
  };
  return (
    <TvFocusable
      region="tv-player-controls"
      label={focusKey}
      spokenName={label}
      focusNode={button}
      borderRadius={42}
      onSelect={() => void open()}
    >
      <TrackMenuButton icon={icon} isActive={isActive} />
    </TvFocusable>
  );
}

function TrackMenuButton({ icon, isActive }: { icon: string; isActive: boolean }) {
  return (
    <span className={styles.button} data-active={isActive}>
      <Icon image={icon} size={20} />
    </span>
  );
}

interface TrackMenuItemsProps {
  readonly entries: readonly TrackEntry[];
  readonly onSelected: (id: string) => void;
}

/**
 * The selected entry asks for the focus, so the remote starts at the current choice. The entry for
 * no track gets a style of its own, and its id is reported in the same way.
 */
function TrackMenuItems({ entries, onSelected }: TrackMenuItemsProps) {
  return entries.map((entry) => (
    <div key={entry.id} className={entry.id === NO_TRACK ? styles.none : undefined}>
      <TvTappable
        role="radio"
        isChecked={entry.isSelected}
        autofocus={entry.isSelected}
        borderRadius={10}
        onTap={() => onSelected(entry.id)}
      >
        <TrackMenuOption {...entry} />
      </TvTappable>
    </div>
  ));
}

function TrackMenuOption({ label, detail, isSelected }: TrackEntry) {
  return (
    <div className={styles.option} data-selected={isSelected}>
      <div className={styles.texts}>
        <p className={styles.label}>{label}</p>
        {detail && <p className={styles.detail}>{detail}</p>}
      </div>
      {isSelected && <Icon image={checkIcon} size={20} />}
    </div>
  );
}
