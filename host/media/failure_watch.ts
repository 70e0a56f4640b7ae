import type { MediaFailureCode, MediaLogLine, MediaNews } from '../../src/platform/host/media.ts';

/** The log tells the reason, now and then after the end. */
const LATE_REASON_MS = 200;
const MAX_LINES = 5;

const DEFAULT_REASONS: Readonly<Record<MediaFailureCode, string>> = {
  OPEN_FAILED: 'Failed to open the stream.',
  NO_MEDIA: 'The stream holds nothing that can be played.',
  BROKEN_OFF: 'The stream ended before its time.',
  ENGINE_FAILED: 'The media engine ended.',
};

const HTTP_STATUS = /HTTP error \d{3}/;

/** Joins the end of an opening with its reason from the log: one failure, told once. */
export class FailureWatch {
  private lines: string[] = [];
  private failed: { code: MediaFailureCode; timer: NodeJS.Timeout } | undefined;

  constructor(private readonly tell: (news: MediaNews) => void) {}

  heard({ prefix, level, text }: MediaLogLine): void {
    if (level === 'warn' && !HTTP_STATUS.test(text)) return;
    // A film plays without a sound card, however loud the complaints.
    if (prefix.startsWith('ao')) return;
    if (this.lines.at(-1) !== text) this.lines = [...this.lines, text].slice(-MAX_LINES);
  }

  fail(code: MediaFailureCode): void {
    this.failed ??= { code, timer: setTimeout(() => this.finish(), LATE_REASON_MS) };
  }

  /** No more lines are waiting: what the log knows is enough if it says anything. */
  caughtUp(): void {
    if (this.lines.length > 0) this.finish();
  }

  /** For an opening that only begins: what was said so far is of the one before. */
  forget(): void {
    this.lines = [];
  }

  /** Tells a failure that still waits for its reason. */
  finish(): void {
    if (!this.failed) return;
    const { code, timer } = this.failed;
    clearTimeout(timer);
    this.failed = undefined;
    // What a server refuses to send also looks like a broken format.
    const refusals = this.lines.filter((line) => HTTP_STATUS.test(line));
    const isRefused = code === 'NO_MEDIA' && refusals.length > 0;
    const reason = (isRefused ? refusals : this.lines).join(' ') || DEFAULT_REASONS[code];
    this.lines = [];
    this.tell({ kind: 'failed', code: isRefused ? 'OPEN_FAILED' : code, reason });
  }
}
