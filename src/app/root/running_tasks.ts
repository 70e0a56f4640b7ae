import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import type { startupTasks } from './startup_tasks.ts';

/** Keeps the tasks of one phase running as long as somebody listens. Their code comes after the first picture. */
export const runningTasksProvider = family((phase: keyof typeof startupTasks) =>
  asyncProvider(
    async (ref) => {
      await new Promise<void>((resolve) => void afterNextFrame(resolve));
      const { startupTasks } = await import('./startup_tasks.ts');
      for (const task of startupTasks[phase]) ref.listen(task, () => undefined);
    },
    { auto: true },
  ),
);
