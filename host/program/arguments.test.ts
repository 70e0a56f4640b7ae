/*
 * Checks that the words of a command line become options, and that a wrong one ends in a
 * StartError whose message names it.
 */
import { resolve } from 'node:path';
import { expect, test } from 'vitest';
import { readArguments } from './arguments.ts';
import { StartError } from './start_error.ts';

test('every option reaches the program', () => {
  const words =
    '--surface tv --data some/folder --port 8080 --backend https://api.test/ --images http://pictures.test --no-window';
  // The folder comes back absolute and the backend without its last slash; the page is the default
  // one.
  expect(readArguments(words.split(' '))).toEqual({
    surface: 'tv',
    dataFolder: resolve('some/folder'),
    port: 8080,
    backend: 'https://api.test',
    images: 'http://pictures.test',
    window: false,
    page: '/',
  });
});

test.each([
  [['--surface', 'fridge'], 'fridge'],
  [['--port', '70000'], '70000'],
  [['--port', '80x'], '80x'],
  [['--backend', 'file:///etc'], 'file:///etc'],
  [['--images', 'pictures'], '--images'],
  [['--data', ''], '--data'],
  [['--data'], '--data'],
  [['--colour'], '--colour'],
  [['film.mkv'], 'film.mkv'],
])('%j is refused in one line that names it', (words, name) => {
  expect(() => readArguments(words)).toThrow(StartError);
  expect(() => readArguments(words)).toThrow(name);
  // The parser's own messages can have several lines, of which only the beginning may get through.
  expect(() => readArguments(words)).not.toThrow('\n');
});
