import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import { MAX_PROGRAMMES } from '../xmltv/guide_collector.ts';

/** A guide that is larger than what the app keeps: nothing fails, but its end is missing. */
export function recordGuideTruncation(guideId: string, droppedCount: number): void {
  if (droppedCount <= 0) return;
  console.log(
    `[Orvy][epg] guide truncated for guide ${guideId} — ${droppedCount} programme(s) dropped past the ${MAX_PROGRAMMES} cap`,
  );
  const code = 'EPG_GUIDE_TRUNCATED';
  reportHandledError(new Error(code), {
    message: code,
    tags: { operation: 'epg_refresh' },
    extras: {
      guide_id: guideId,
      dropped_programs: droppedCount,
      max_programs: MAX_PROGRAMMES,
    },
  });
}
