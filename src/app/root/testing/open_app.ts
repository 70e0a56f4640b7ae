import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { RunningApp, type RunningAppOptions } from './running_app.ts';

const TRACES = 'dist/failed_journeys';

/** Tells the devices of one test apart. */
let deviceCount = 0;

/** The app for the running test, with which it closes. Where that failed, pictures and a log stay. */
export async function openApp(options: RunningAppOptions): Promise<RunningApp> {
  const app = await RunningApp.start(options);
  const name = `${options.surface}_${++deviceCount}`;
  onTestFinished(async ({ task }) => {
    try {
      if (task.result?.state === 'fail')
        await leaveTraces(app, join(TRACES, fileName(task.name), name));
    } finally {
      await app.close();
    }
  });
  return app;
}

async function leaveTraces(app: RunningApp, begin: string): Promise<void> {
  console.error(`Pictures and the log of this device: ${begin}*`);
  await app.leaveTraces(begin);
}

function fileName(title: string): string {
  return title.toLowerCase().replace(/\W+/g, '_');
}
