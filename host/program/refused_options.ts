import type { StartOptions } from './arguments.ts';

/** What a later start asks for and a running host can't change any more, by the options' names. */
export function refusedOptions(asked: StartOptions, running: StartOptions): string[] {
  const wishes = {
    '--surface': [asked.surface, running.surface ?? 'desktop'],
    '--port': [asked.port || undefined, running.port],
    '--backend': [asked.backend, running.backend],
    '--images': [asked.images, running.images],
    '--workbench': [asked.page === '/' ? undefined : asked.page, running.page],
  };
  return Object.entries(wishes)
    .filter(([, [wish, value]]) => wish !== undefined && wish !== value)
    .map(([name]) => name);
}
