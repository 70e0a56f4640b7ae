import { radii } from '../theme/app_theme.ts';
import { SkeletonBox } from './skeleton_box.tsx';

interface SkeletonBlockProps {
  readonly width: number;
  readonly height: number;
  readonly cornerRadius?: number;
  /** What stays free below it. */
  readonly gap?: number;
}

/** One of several lines and buttons that are still loading. */
export function SkeletonBlock(props: SkeletonBlockProps) {
  const { gap = 0, cornerRadius = radii.input, ...size } = props;
  return (
    <div style={{ flex: 'none', maxWidth: '100%', marginBottom: gap }}>
      <SkeletonBox {...size} cornerRadius={cornerRadius} />
    </div>
  );
}
