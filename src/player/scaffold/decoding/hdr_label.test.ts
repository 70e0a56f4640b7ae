/*
 * Checks which names of transfer functions lead to a label, upper case and a missing name
 * included.
 */
import { expect, test } from 'vitest';
import { hdrLabelOf } from './hdr_label.ts';

test.each([
  ['smpte2084', 'HDR10'],
  ['PQ', 'HDR10'],
  ['arib-std-b67', 'HLG'],
  ['bt.1886', undefined],
  [undefined, undefined],
])('the transfer function %s is called %s', (transfer, label) => {
  expect(hdrLabelOf(transfer)).toBe(label);
});
