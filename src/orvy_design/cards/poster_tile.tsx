import { ArtworkFallback } from '../artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { PressScaleSurface } from '../controls/press_scale_surface.tsx';
import { SkeletonBox } from '../skeleton/skeleton_box.tsx';
import styles from './poster_tile.module.css';

const RADIUS = 14;
const FADE_IN_MS = 120;
/** The same for all that may fly to a title's page, so that the picture is there when it lands. */
const FLYING_WIDTH = 180;

/** What a phone shows of a title. */
export interface Poster {
  readonly key: string;
  readonly title: string;
  readonly posterUrl?: string | undefined;
}

interface PosterTileProps extends Omit<Poster, 'key'> {
  readonly width: number;
  readonly onTap: () => void;
  /** Names the picture that flies over to the title's page. */
  readonly heroTag?: string | undefined;
}

/** A poster for a thumb. */
export function PosterTile({ title, posterUrl, width, onTap, heroTag }: PosterTileProps) {
  return (
    <div style={{ width }}>
      <PressScaleSurface isFocusable cornerRadius={RADIUS} label={title} onTap={onTap}>
        <div className={styles.poster} data-flight-tag={heroTag}>
          {posterUrl ? (
            <NetworkArtwork
              url={posterUrl}
              fadeInMs={FADE_IN_MS}
              placeholder={<SkeletonBox cornerRadius={RADIUS} />}
              errorView={<NamedPlaceholder title={title} />}
              {...(heroTag !== undefined && { targetWidth: FLYING_WIDTH })}
            />
          ) : (
            <NamedPlaceholder title={title} />
          )}
        </div>
      </PressScaleSurface>
    </div>
  );
}

/** Nothing else on the tile would say what it is. */
function NamedPlaceholder({ title }: { title: string }) {
  return (
    <div className={styles.placeholder}>
      <ArtworkFallback />
      <p className={styles.name}>{title}</p>
    </div>
  );
}
