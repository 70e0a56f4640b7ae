/*
 * Shows a person's photo with the name and, if there is one, the role below. It takes no handlers
 * and adds nothing that could hold the focus.
 */
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { CastAvatarFallback } from './cast_avatar_fallback.tsx';
import styles from './titled_poster_card.module.css';

const FADE_IN_MS = 120;

interface TitledPosterCardProps {
  readonly name: string;
  readonly role?: string | undefined;
  readonly photoUrl?: string | undefined;
}

/** A person; there is nothing to press. */
export function TitledPosterCard({ name, role, photoUrl }: TitledPosterCardProps) {
  // One element for two cases: no photo is known, or its loading fails. An empty URL counts as
  // none.
  const fallback = <CastAvatarFallback name={name} />;
  return (
    <div className={styles.card}>
      <div className={styles.photo}>
        {photoUrl ? (
          <NetworkArtwork url={photoUrl} fadeInMs={FADE_IN_MS} errorView={fallback} />
        ) : (
          fallback
        )}
      </div>
      <p className={styles.name}>{name}</p>
      {role && <p className={styles.role}>{role}</p>}
    </div>
  );
}
