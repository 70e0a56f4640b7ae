/*
 * Draws the tiles of the selection page: one for each profile, and one that adds another. Both are
 * built on `Tile`, which joins a picture and a name into a single focusable control. What a press
 * does is left to the parent, while the states only change what lies over the picture.
 */
import add from '@material-symbols/svg-400/rounded/add.svg';
import edit from '@material-symbols/svg-400/rounded/edit-fill.svg';
import lock from '@material-symbols/svg-400/rounded/lock-fill.svg';
import type { ReactNode } from 'react';
import type { Profile } from '../../account/profiles/profile.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { ProgressCircle } from '../../orvy_design/progress/progress_circle.tsx';
import { radii } from '../../orvy_design/theme/app_theme.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { ProfileAvatar } from './profile_avatar.tsx';
import styles from './profile_tile.module.css';

const AVATAR_SIZE = 96;

interface ProfileTileProps {
  /**
   * The tile itself merely shows the pencil for this; the parent switches the action.
   */
  readonly profile: Profile;
  /** Whether pressing it changes the profile instead of opening it. */
  readonly isEditing: boolean;
  /**
   * Goes before editing: if both are true, the progress circle is drawn instead of the pencil.
   */
  readonly isBusy: boolean;
  readonly autofocus: boolean;
  readonly onSelect: () => void;
}

/** One of the people who watch. */
export function ProfileTile({ profile, isEditing, isBusy, autofocus, onSelect }: ProfileTileProps) {
  const { profiles: texts } = useTexts();
  // The id goes into the focus label, so two profiles of the same name remain apart for the focus.
  const { id, name, isProtected } = profile;
  // The lock does not depend on the veil, so a protected profile keeps it while it is edited or
  // being opened.
  return (
    <Tile focusId={`profiles:${id}`} name={name} autofocus={autofocus} onSelect={onSelect}>
      <ProfileAvatar profile={profile} size={AVATAR_SIZE} />
      {(isEditing || isBusy) && (
        <span className={styles.veil}>
          {isBusy ? <ProgressCircle size={32} /> : <Icon image={edit} size={32} />}
        </span>
      )}
      {isProtected && (
        <span className={styles.lock} role="img" aria-label={texts.locked}>
          <Icon image={lock} size={16} />
        </span>
      )}
    </Tile>
  );
}

/**
 * Asks for no autofocus, so its priority stays at 0 and a profile tile that does ask goes before
 * it.
 */
export function NewProfileTile({ onSelect }: { onSelect: () => void }) {
  const { common } = useTexts();
  return (
    <Tile focusId="profiles:new" name={common.add} onSelect={onSelect}>
      <span className={styles.add}>
        <Icon image={add} size={36} />
      </span>
    </Tile>
  );
}

interface TileProps {
  readonly focusId: string;
  readonly name: string;
  readonly autofocus?: boolean;
  readonly onSelect: () => void;
  readonly children: ReactNode;
}

function Tile({ focusId, name, autofocus, onSelect, children }: TileProps) {
  // Every tile is an entry point for the focus; the priority of 1 sets the one with autofocus
  // above the others.
  return (
    <TvTappable
      label={focusId}
      borderRadius={radii.card}
      autofocus={autofocus}
      isEntryPoint
      priority={autofocus ? 1 : 0}
      onTap={onSelect}
    >
      <div className={styles.tile}>
        <div className={styles.picture}>{children}</div>
        <div className={styles.name}>{name}</div>
      </div>
    </TvTappable>
  );
}
