import { cdp } from 'vitest/browser';

/** A command of the browser's own protocol, for what no test of a page can do by itself. */
export function sendToBrowser(command: string, values: object): Promise<unknown> {
  // The types of this session belong to a package that we do without.
  const browser: unknown = cdp();
  return (browser as { send: (command: string, values: object) => Promise<unknown> }).send(
    command,
    values,
  );
}
