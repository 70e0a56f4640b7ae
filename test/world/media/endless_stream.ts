import { setTimeout as wait } from 'node:timers/promises';

const PACKET_BYTES = 188;
const TICKS_PER_SECOND = 90_000;
const CLOCK_TICKS = 2 ** 33;
const STEP_MS = 100;

/** Players want some seconds at once before they show a picture; real channels give them. */
const HEAD_START_SECONDS = 2;

/**
 * An MPEG transport stream that never ends, in real time, made of one short file: each round moves
 * its clocks on, so that players see one recording and no jumps.
 */
export async function* endlessStream(
  file: Buffer,
  fileSeconds: number,
  headStartSeconds = HEAD_START_SECONDS,
): AsyncGenerator<Uint8Array> {
  const packets = file.length / PACKET_BYTES;
  const startedAt = performance.now();
  const counters = new Map<number, number>();
  for (let sent = 0; ; await wait(STEP_MS)) {
    const seconds = (performance.now() - startedAt) / 1000 + headStartSeconds;
    const due = Math.floor((seconds / fileSeconds) * packets);
    const part: Buffer[] = [];
    for (; sent < due; sent++) {
      const at = (sent % packets) * PACKET_BYTES;
      const packet = Buffer.from(file.subarray(at, at + PACKET_BYTES));
      renumber(packet, counters);
      moveClocks(packet, Math.floor(sent / packets) * fileSeconds * TICKS_PER_SECOND);
      part.push(packet);
    }
    if (part.length > 0) yield Buffer.concat(part);
  }
}

/** Packets of one track count from 0 to 15 and on; a gap would mean a loss. */
function renumber(packet: Buffer, counters: Map<number, number>): void {
  const track = packet.readUInt16BE(1) & 0x1fff;
  const control = packet.readUInt8(3);
  const hasContent = (control & 0x10) !== 0;
  const counter = ((counters.get(track) ?? -1) + (hasContent ? 1 : 0)) & 0x0f;
  counters.set(track, counter);
  packet.writeUInt8((control & 0xf0) | counter, 3);
}

function moveClocks(packet: Buffer, ticks: number): void {
  const control = packet.readUInt8(3);
  const hasAdaptation = (control & 0x20) !== 0;
  const adaptationBytes = hasAdaptation ? packet.readUInt8(4) + 1 : 0;
  if (adaptationBytes > 1 && (packet.readUInt8(5) & 0x10) !== 0) {
    // The upper 32 of the clock's 33 bits, then the last one in front of its fine part.
    const clock = packet.readUInt32BE(6) * 2 + (packet.readUInt8(10) >> 7);
    const moved = (clock + ticks) % CLOCK_TICKS;
    packet.writeUInt32BE(Math.floor(moved / 2), 6);
    packet.writeUInt8((packet.readUInt8(10) & 0x7f) | ((moved % 2) << 7), 10);
  }

  const startsFrame = (packet.readUInt8(1) & 0x40) !== 0;
  const frame = 4 + adaptationBytes;
  if (!startsFrame || frame + 19 > PACKET_BYTES || packet.readUIntBE(frame, 3) !== 1) return;
  const times = packet.readUInt8(frame + 7) >> 6;
  if (times >= 2) moveTime(packet, frame + 9, ticks);
  if (times === 3) moveTime(packet, frame + 14, ticks);
}

/** 33 bits in three groups of 3, 15 and 15, each followed by a marker bit. */
function moveTime(packet: Buffer, at: number, ticks: number): void {
  const high = (packet.readUInt8(at) >> 1) & 0x07;
  const middle = packet.readUInt16BE(at + 1) >> 1;
  const low = packet.readUInt16BE(at + 3) >> 1;
  const moved = (high * 2 ** 30 + middle * 2 ** 15 + low + ticks) % CLOCK_TICKS;
  const mark = packet.readUInt8(at) & 0xf0;
  packet.writeUInt8(mark | (Math.floor(moved / 2 ** 30) << 1) | 1, at);
  packet.writeUInt16BE(((Math.floor(moved / 2 ** 15) & 0x7fff) << 1) | 1, at + 1);
  packet.writeUInt16BE(((moved & 0x7fff) << 1) | 1, at + 3);
}
