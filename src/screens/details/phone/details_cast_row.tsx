/*
 * Lays out the cast of a title as portraits with a name and, where it is known, the character
 * beneath. The same fallback avatar stands in for a missing picture and for one that fails to
 * load.
 */
import type { TmdbCastMember } from '../../../catalog/tmdb/tmdb_titles.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { CastAvatarFallback } from '../../../orvy_design/cards/cast_avatar_fallback.tsx';
import styles from './phone.module.css';

export function DetailsCastRow({ cast }: { cast: readonly TmdbCastMember[] }) {
  // The index is the key because a name need not be unique within a cast.
  return (
    <div className={styles.cast}>
      {cast.map(({ name, character, profileUrl }, index) => (
        <div key={index} className={styles.actor}>
          <div className={styles.portrait}>
            {profileUrl ? (
              <NetworkArtwork
                url={profileUrl}
                fadeInMs={120}
                errorView={<CastAvatarFallback name={name} />}
              />
            ) : (
              <CastAvatarFallback name={name} />
            )}
          </div>
          <p className={styles.actorName}>{name}</p>
          {character && <p className={styles.character}>{character}</p>}
        </div>
      ))}
    </div>
  );
}
