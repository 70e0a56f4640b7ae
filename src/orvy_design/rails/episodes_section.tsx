import type { ReactNode } from 'react';
import { RailHeader } from './rail_header.tsx';

const GAP = 16;

interface EpisodesSectionProps {
  readonly title: string;
  readonly children: ReactNode;
  /** Left and right, in logical pixels. */
  readonly inset: number;
  readonly trailing?: ReactNode;
}

/** What stands in place of a rail of episodes, under the same title. */
export function EpisodesSection({ title, children, inset, trailing }: EpisodesSectionProps) {
  return (
    <section style={{ display: 'grid', gap: GAP, paddingInline: inset }}>
      <RailHeader title={title} trailing={trailing} />
      {children}
    </section>
  );
}
