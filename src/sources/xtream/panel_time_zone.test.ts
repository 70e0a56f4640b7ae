/*
 * Runs panelTimeZoneOf against a local server whose answers to the account question are scripted
 * one by one. A question without an action takes the next entry of answers, one with an action
 * gets otherAnswer, and a question beyond the script meets silence. Each test sets answers before
 * it presses. The code under test remembers questions by panel address across calls, so every test
 * starts its own server.
 */
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startTemporaryHost, type TemporaryHost } from '../../../test/temporary_host.ts';
import { type Answer, StandInServer } from '../../../test/world/stand_in_server.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { Address } from '../../platform/address/address.ts';
import { panelTimeZoneOf } from './panel_time_zone.ts';

const MOSCOW = { body: '{"server_info":{"timezone":"Europe/Moscow"}}' };
const FAILURE = { status: 500 };
const REFUSAL = { status: 403 };
/**
 * Never settles, so the question stays open like one that a panel has lost.
 */
const silence = new Promise<Answer>(() => undefined);

let machine: TemporaryHost;
let server: StandInServer;
/** What the panel answers when it is asked about itself for the first time, the second … */
let answers: (Answer | Promise<Answer>)[];
let otherAnswer: Answer;

beforeAll(async () => {
  machine = await startTemporaryHost();
});
afterAll(() => machine.end());
beforeEach(async () => {
  server = await StandInServer.start();
  onTestFinished(() => server.close());
  otherAnswer = { body: '[{"category_id":"1"}]' };
  server.serve('/player_api.php', ({ query }) =>
    query.has('action') ? otherAnswer : (answers.shift() ?? silence),
  );
});

function press(): Promise<string | undefined> {
  const channel = Address.parse(`${server.origin}/live/anna/lamp/101.ts`)!;
  // Fifteen seconds are longer than the four that a press waits, so the patience ends first and
  // not the request.
  return panelTimeZoneOf(channel, { userAgent: 'Evening/1', timeoutMs: 15_000 }, machine.host);
}

/** Nobody waits longer than four seconds. */
async function pressInVain(): Promise<void> {
  const questions = server.requests.length;
  const pressed = press().catch(isTimeout);
  // The question must have arrived before the clock moves, since by then the press has started its
  // wait.
  await expect.poll(() => server.requests.length).toBe(questions + 1);
  await vi.advanceTimersByTimeAsync(4_000);
  expect(await pressed).toBe(true);
}

function holdTimers(): void {
  // Only these two are held; other clocks run on, and the requests to the server take real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
}

// In the first row the second question meets silence, and the answer to the first serves both. In
// the last row the third press meets silence too, but the settled second question answers it.
test.each<[string, (late: Promise<Answer>) => typeof answers, string | undefined]>([
  ['tells it late', (late) => [late], 'Europe/Moscow'],
  ['has lost the first question', (late) => [silence, late], 'Europe/Moscow'],
  ['refuses late', (late) => [late.then(() => REFUSAL), REFUSAL], undefined],
])('who presses again finds what a panel says that %s', async (_, answersWith, zone) => {
  holdTimers();
  let tell = (_answer: Answer): void => undefined;
  // The executor runs at once, so tell is the real resolver before anybody presses.
  answers = answersWith(new Promise((resolve) => void (tell = resolve)));
  await pressInVain();
  const second = press();
  tell(MOSCOW);
  expect(await second).toBe(zone);
  expect(await press()).toBe(zone);
});

test('who presses again soon waits no less', async () => {
  holdTimers();
  let tell = (_answer: Answer): void => undefined;
  answers = [new Promise((resolve) => void (tell = resolve))];
  const first = press().catch(isTimeout);
  await expect.poll(() => server.requests.length).toBe(1);
  await vi.advanceTimersByTimeAsync(3_000);
  const second = press();
  // Now the first press has waited 3000 + 1000 ms and gives up, while the second has used only one
  // of its four seconds.
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await first).toBe(true);
  tell(MOSCOW);
  expect(await second).toBe('Europe/Moscow');
});

test('a panel that has lost all questions is asked again at the next press', async () => {
  holdTimers();
  answers = [silence, silence, MOSCOW];
  await pressInVain();
  await pressInVain();
  expect(await press()).toBe('Europe/Moscow');
});

// After the first and second failure the list of live categories is tried. If that works, the
// third failure counts as no zone; if it fails too, the error comes through.
test.each<[string, typeof answers, Answer, unknown]>([
  ['fails at this question alone', [FAILURE, FAILURE, FAILURE], {}, undefined],
  ['failed twice by chance', [FAILURE, FAILURE, MOSCOW], {}, 'Europe/Moscow'],
  ['fails at all questions', [FAILURE, FAILURE, FAILURE], FAILURE, 'no answer'],
])('a panel that %s', async (_, itsAnswers, toOthers, zone) => {
  // A copy, because the server shifts entries off the array.
  answers = [...itsAnswers];
  otherAnswer = { ...otherAnswer, ...toOthers };
  expect(await press().catch(() => 'no answer')).toBe(zone);
});

test('a panel that fails, and then is asked too much, is left alone', async () => {
  answers = [FAILURE, FAILURE, FAILURE];
  otherAnswer = { status: 429, headers: { 'retry-after': '0' } };
  await expect(press()).rejects.toThrow('500');
  // One question about the account, the rest about the categories: the 429 ends the loop, yet the
  // 500 is what gets thrown.
  expect(server.requests.length).toBe(4);
});

test('a panel that named no time zone is asked again', async () => {
  // Only two answers for three presses, so the third must come from memory.
  answers = [{ body: '{"user_info":{"auth":1}}' }, MOSCOW];
  expect([await press(), await press(), await press()]).toEqual([
    undefined,
    'Europe/Moscow',
    'Europe/Moscow',
  ]);
});
