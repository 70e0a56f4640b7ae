/*
 * Tests the link between text controllers and native fields over a real page channel. The helper
 * attaches one link for each text, records what reaches the native end and what each controller
 * reports, and hands out the native end so that a test can play the platform's part.
 */
import { afterEach, expect, test } from 'vitest';
import { createPageChannel } from '../../../platform/channels/page_channel.ts';
import type { PlainData } from '../../../platform/host/plain_data.ts';
import { NativeTextFieldLink } from './native_text_field_link.ts';
import { TvTextFieldController } from './tv_text_field_controller.ts';

let detachments: (() => void)[] = [];

// Attached fields stand in a map that the whole module shares, so they would outlive their test.
afterEach(() => {
  for (const detach of detachments) detach();
  detachments = [];
});

function createFields(...texts: readonly string[]) {
  const { app, native } = createPageChannel();
  const calls: [string, PlainData][] = [];
  native.setHandler((method, argument) => {
    calls.push([method, argument]);
    return null;
  });
  const fields = texts.map((text) => {
    const controller = new TvTextFieldController(text);
    const heard: string[] = [];
    controller.listen((changed) => heard.push(changed));
    const link = new NativeTextFieldLink(app, controller);
    detachments.push(link.attach());
    return { controller, heard, instanceId: link.instanceId };
  });
  return { fields, calls, native };
}

test('what is typed on the native side arrives once, in its own field, and never goes back', async () => {
  const { fields, calls, native } = createFields('', '');
  const [first, second] = fields;
  const { instanceId } = second!;
  expect(await native.invoke('onTextChanged', { instanceId, text: 'Ann' })).toBeNull();
  // The same text again is no change, so the controller reports "Ann" once.
  await native.invoke('onTextChanged', { instanceId, text: 'Ann' });
  // No field has this id, so the call is answered but changes nothing.
  await native.invoke('onTextChanged', { instanceId: 4711, text: 'Bob' });
  await native.invoke('onSubmitted', { instanceId, text: 'Bob' });
  expect([first!.heard, second!.heard, calls]).toEqual([[], ['Ann'], []]);
  // A call without a text counts as an empty one.
  await native.invoke('onTextChanged', { instanceId });
  expect(second!.heard).toEqual(['Ann', '']);
});

test('the native side gets the text that was there, and each that the app sets', () => {
  const { fields, calls } = createFields('Ann', '');
  const [{ controller, instanceId }] = fields as [(typeof fields)[0]];
  controller.setText('Bob');
  // Setting the text it already has sends nothing.
  controller.setText('Bob');
  expect(calls).toEqual([
    ['setText', { instanceId, text: 'Ann' }],
    ['setText', { instanceId, text: 'Bob' }],
  ]);
});

test('the app answers as long as there is a field', async () => {
  const { native } = createFields('', '');
  // Each call comes before its field is detached, so even the last field still gets an answer.
  // Afterwards the handler is gone. The clean-up detaches all of them again, so detaching must
  // bear being repeated.
  for (const detach of detachments) {
    await expect(native.invoke('onFocusChanged', {})).resolves.toBeNull();
    detach();
  }
  await expect(native.invoke('onFocusChanged', {})).rejects.toThrow('Nobody takes onFocusChanged');
});
