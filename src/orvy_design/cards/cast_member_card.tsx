/*
 * Shows a person as a round picture with name and role below. Only the picture can take the focus,
 * so the texts below it are folded into its spoken name. Without a photo, the first letter of the
 * name stands in.
 */
import type { ReactNode } from 'react';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import { radii } from '../theme/app_theme.ts';
import { CastAvatarFallback } from './cast_avatar_fallback.tsx';
import styles from './cast_member_card.module.css';

interface CastMemberCardProps {
  readonly name: string;
  /**
   * An empty role counts as none: it adds no comma to the spoken name and no line below.
   */
  readonly role?: string;
  /**
   * Falls back only on null or undefined; any other node is drawn as it is.
   */
  readonly photo?: ReactNode;
}

/** An actor of a film; there is nothing to open, but the focus can rest on it. */
export function CastMemberCard({ name, role, photo }: CastMemberCardProps) {
  return (
    <div className={styles.card}>
      <div className={styles.avatar}>
        <TvFocusable
          region="tv-page"
          label={`cast:${name}`}
          spokenName={role ? `${name}, ${role}` : name}
          borderRadius={radii.pill}
          focusScale={1.08}
          tint={false}
        >
          <div className={styles.photo}>{photo ?? <CastAvatarFallback name={name} />}</div>
        </TvFocusable>
      </div>
      <div className={styles.name}>{name}</div>
      {role && <div className={styles.role}>{role}</div>}
    </div>
  );
}
