/*
 * Takes the first part of an endless stream and walks it packet by packet: counters must go on
 * without a gap within each track, and picture times must stay one frame apart.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { endlessStream } from './endless_stream.ts';

const PACKET_BYTES = 188;

test('a live channel goes on past the end of its file without a jump or a loss', async () => {
  const file = await readFile('test/world/media/files/harbour.mpegts');
  // A head start of 20 s on a file of 8 s passes its end twice, without waiting in real time.
  const first: IteratorResult<Uint8Array, void> = await endlessStream(file, 8, 20).next();
  const stream = Buffer.from(first.value ?? []);
  const times: number[] = [];
  const counters = new Map<number, number>();
  for (let at = 0; at < stream.length; at += PACKET_BYTES) {
    const packet = stream.subarray(at, at + PACKET_BYTES);
    const track = packet.readUInt16BE(1) & 0x1fff;
    const counter = packet.readUInt8(3) & 0x0f;
    if (packet.readUInt8(3) & 0x10) {
      expect(counter).toBe(((counters.get(track) ?? -1) + 1) & 0x0f);
    }
    counters.set(track, counter);
    const frame = packet.indexOf(Buffer.of(0, 0, 1, 0xe0));
    if (packet.readUInt8(1) & 0x40 && frame > 0) times.push(timeAt(packet, frame + 9));
  }
  expect(times.length).toBeGreaterThan(450);
  expect(new Set(times.slice(1).map((time, index) => time - times[index]!))).toEqual(
    new Set([90_000 / 25]),
  );
});

function timeAt(packet: Buffer, at: number): number {
  const bits = [...packet.subarray(at, at + 5)].map((byte) => byte.toString(2).padStart(8, '0'));
  const text = bits.join('');
  // Leaves out the four bits in front and the marker bits: 3 + 15 + 15 bits make the 33 of a time.
  return Number.parseInt(text.slice(4, 7) + text.slice(8, 23) + text.slice(24, 39), 2);
}
