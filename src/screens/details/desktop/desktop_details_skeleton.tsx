/*
 * Holds the place of a title's header while it loads, in the same DesktopTitleHeader that the
 * loaded page uses.
 */
import { SkeletonBox } from '../../../orvy_design/skeleton/skeleton_box.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import { DesktopTitleHeader } from './desktop_title_header.tsx';

/**
 * The gap is the space below each box. The widths also serve as React keys, so no two may be
 * equal.
 */
const BOXES = [
  { width: 420, height: 72, gap: 18 },
  { width: 300, height: 16, gap: 16 },
  { width: 620, height: 15, gap: 8 },
  { width: 560, height: 15, gap: 28 },
];

export function DesktopDetailsSkeleton() {
  return (
    <DesktopTitleHeader>
      <div>
        {BOXES.map(({ gap, ...size }) => (
          <div key={size.width} style={{ marginBottom: gap }}>
            <SkeletonBox {...size} cornerRadius={radii.input} />
          </div>
        ))}
        <SkeletonBox width={200} height={48} cornerRadius={radii.pill} />
      </div>
    </DesktopTitleHeader>
  );
}
