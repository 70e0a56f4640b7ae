import { radii } from '../theme/app_theme.ts';
import { SkeletonBox } from './skeleton_box.tsx';
import styles from './tv_details_placeholder.module.css';

const CARD_COUNT = 8;

/** The page of a title on a TV while it loads. */
export function TvDetailsPlaceholder() {
  return (
    <div className={styles.page}>
      <div className={styles.hero}>
        <Block width={380} height={52} gap={12} />
        <Block width={260} height={16} gap={12} />
        <Block width={620} height={14} gap={8} />
        <Block width={540} height={14} gap={24} />
        <Block width={230} height={52} cornerRadius={radii.pill} />
      </div>
      <div className={styles.rail}>
        <div className={styles.title}>
          <Block width={160} height={22} />
        </div>
        <div className={styles.cards}>
          {Array.from({ length: CARD_COUNT }, (_, index) => (
            <Block key={index} width={300} height={169} />
          ))}
        </div>
      </div>
    </div>
  );
}

function Block(props: { width: number; height: number; cornerRadius?: number; gap?: number }) {
  const { gap = 0, cornerRadius = radii.input, ...size } = props;
  return (
    <div style={{ flex: 'none', maxWidth: '100%', marginBottom: gap }}>
      <SkeletonBox {...size} cornerRadius={cornerRadius} />
    </div>
  );
}
