/*
 * Lists two workbench items: loose skeleton boxes in several shapes, and a whole page's
 * placeholder that is limited to TV surfaces.
 */
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { SkeletonBox } from './skeleton_box.tsx';
import { TvDetailsPlaceholder } from './tv_details_placeholder.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Skeleton boxes',
    // The last box asks for a radius of 999, far beyond half its height of 26, for fully round
    // ends.
    render: () => (
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, padding: 24 }}>
        <SkeletonBox width={72} height={72} shape="circle" />
        <SkeletonBox width={300} height={169} cornerRadius={14} />
        <SkeletonBox width={300} height={169} cornerRadius={14} />
        <SkeletonBox width={230} height={52} cornerRadius={999} />
      </div>
    ),
  },
  {
    name: 'Placeholder of a TV page',
    surfaces: ['tv'],
    render: () => <TvDetailsPlaceholder />,
  },
];
