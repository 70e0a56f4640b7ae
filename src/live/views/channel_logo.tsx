/*
 * Draws a channel's logo in two sizes, a small one beside a name and a large one for a tile. Both
 * pass the address to NetworkArtwork as a string, and both use the same TV icon when there is no
 * address and when the picture fails to load.
 */
import tv from '@material-symbols/svg-400/rounded/live_tv.svg';
import { NetworkArtwork } from '../../orvy_design/artwork/network_artwork.tsx';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import type { Address } from '../../platform/address/address.ts';
import styles from './channel_logo.module.css';

interface LogoProps {
  readonly url: Address | undefined;
}

/** A channel's logo beside its name; a picture of a TV where there is none. */
export function ChannelLogo({ url }: LogoProps) {
  const placeholder = (
    <span className={styles.placeholder}>
      <Icon image={tv} size={20} />
    </span>
  );
  return (
    <div className={styles.logo} aria-hidden>
      {url ? (
        <NetworkArtwork url={url.toString()} fadeInMs={120} errorView={placeholder} />
      ) : (
        placeholder
      )}
    </div>
  );
}

/** The logo of a tile, never cropped. */
export function DiscoveryTileLogo({ url }: LogoProps) {
  const placeholder = <Icon image={tv} size={36} className={styles.largeIcon} />;
  // Without an address the bare icon is returned, with no large box around it; after a failed load
  // it sits centred inside that box.
  if (!url) return placeholder;
  return (
    <div className={styles.large}>
      <NetworkArtwork
        url={url.toString()}
        fit="contain"
        fadeInMs={120}
        errorView={<span className={styles.centred}>{placeholder}</span>}
      />
    </div>
  );
}
