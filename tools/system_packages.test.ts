/*
 * Checks the advice for missing packages; system and installed programs are handed in, so the
 * cases don't depend on the machine.
 */
import { expect, test } from 'vitest';
import { browser, installAdvice, libmpv } from './system_packages.mjs';

// Each row gives system, installed programs, missing needs and patterns that must all match. Two
// needs make two lines, hence the \n in the first dnf pattern.
test.each([
  ['win32', [], [libmpv], [/mpv-dev.*\n.*\/libmpv\/\n.*PATH.*new terminal/]],
  ['win32', [], [browser], [/^Please install Chrome or Edge.$/]],
  ['darwin', [], [libmpv], [/Homebrew: https/, /brew install mpv$/]],
  ['darwin', ['brew'], [browser], [/^Please run: brew install --cask google-chrome$/]],
  ['linux', ['dnf'], [libmpv, browser], [/dnf install mpv-libs\n/, /dnf install chromium$/]],
  ['linux', [], [libmpv], [/^Please install them with the package program of your system.$/]],
] as const)('on %s with %j people read how to install what is missing', (...given) => {
  const [system, programs, missing, expected] = given;
  const advice = installAdvice(missing, system, (name) => programs.some((one) => one === name));
  for (const text of expected) expect(advice).toMatch(text);
});
