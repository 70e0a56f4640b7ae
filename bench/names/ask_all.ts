import { importAppCode } from '../import_app_code.ts';
import type * as asking from './ask_home.ts';
import type { Home, HomeAnswer } from './ask_home.ts';
import type { ListedTitle } from './name_table.ts';
import { quietly } from './quietly.ts';

const DEVICES = 4;

/** What Play would start in each of these homes, asked on several devices side by side. */
export async function askAll<SomeHome extends Home>(
  homes: readonly SomeHome[],
  titles: readonly ListedTitle[],
): Promise<ReadonlyMap<SomeHome, HomeAnswer>> {
  const { Device } = await importAppCode<typeof asking>('./bench/names/ask_home.ts');
  const answers = new Map<SomeHome, HomeAnswer>();
  const left = [...homes];
  const askNext = async (): Promise<void> => {
    const device = await Device.start(titles);
    try {
      for (let home = left.shift(); home; home = left.shift())
        answers.set(home, await device.ask(home));
    } finally {
      await device.end();
    }
  };
  await quietly(() => Promise.all(Array.from({ length: DEVICES }, askNext)));
  return answers;
}
