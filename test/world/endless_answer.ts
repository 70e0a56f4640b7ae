import { setTimeout as wait } from 'node:timers/promises';
import type { Answer } from './stand_in_server.ts';

/** An answer that never ends: after its opening one part follows the other. */
export function endlessAnswer(opening: string, partOf: (number: number) => string): Answer {
  async function* body(): AsyncGenerator<Uint8Array> {
    yield Buffer.from(opening);
    for (let number = 0; ; number++) {
      yield Buffer.from(partOf(number));
      await wait(1);
    }
  }
  return { body: body() };
}
