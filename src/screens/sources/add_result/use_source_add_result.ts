/*
 * Keeps the outcome of an addition in state and runs the attempts that lead to it: the first on
 * mount, later ones through retry and correct. They all go through show, which numbers the
 * attempt, waits for it, and drops what it found if the page is no longer shown or a newer attempt
 * has begun. The first outcome that gets through is also sent to analytics, once per mount.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../../core/analytics/analytics_service.ts';
import { useIsShown } from '../../../orvy_design/pages/use_is_shown.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import type { SourceAddResultArgs } from '../source_add_result_args.ts';
import {
  followAddition,
  followCorrection,
  lastCheck,
  resultAtOnce,
  retryValidation,
  type SourceAddResult,
  waitForIndex,
} from './follow_addition.ts';

/**
 * Keyed by the outcome type, so a new outcome doesn't compile until it has a name here.
 */
const ANALYTICS_NAMES: Readonly<Record<SourceAddResult['outcome'], string>> = {
  success: 'success',
  empty: 'empty',
  error: 'error',
  timeout: 'timeout',
  validationFailed: 'validation_failed',
};

/** What came of a new source, once that is known, and a way to try again. */
export function useSourceAddResult(sourceId: string, args: SourceAddResultArgs) {
  const providers = useProviders();
  const [result, setResult] = useState(() => resultAtOnce(args));
  const isShown = useIsShown();
  const isReported = useRef(false);
  /** Only the newest counts. */
  const tries = useRef(0);

  const show = async (attempt: Promise<SourceAddResult>): Promise<void> => {
    const thisTry = ++tries.current;
    const found = await attempt;
    if (!isShown() || thisTry !== tries.current) return;
    setResult(found);
    if (isReported.current) return;
    isReported.current = true;
    const name = `${args.kind}:${ANALYTICS_NAMES[found.outcome]}`;
    const event = new AnalyticsEvent('source', 'add_result_viewed', name, countOf(found));
    providers.read(analyticsServiceProvider).trackEvent(event);
  };
  // An effect event sees the current args without being a dependency, so the effect below can run
  // on mount alone. An outcome known at once goes this way too, or it would never be reported.
  const start = useEffectEvent(() => void show(followAddition(providers, sourceId, args)));
  useEffect(() => start(), []);

  const retry = (): void => {
    setResult(undefined);
    // result is still the one of this render, although the line above has cleared the state. After
    // a failed check the source must be checked again before it is indexed; after 'error', 'empty'
    // or 'timeout' the index alone is repeated.
    const isChecked = result?.outcome !== 'validationFailed';
    void show((isChecked ? waitForIndex : retryValidation)(providers, sourceId));
  };
  /** Tells what the check found of a source that people edited on a page above this one. */
  const correct = async (visit: Promise<unknown>): Promise<void> => {
    // Has to be read before the visit is awaited, or there would be nothing older to compare with.
    const checkedAt = await lastCheck(providers, sourceId);
    await visit;
    if ((await lastCheck(providers, sourceId)) === checkedAt) return;
    setResult(undefined);
    void show(followCorrection(providers, sourceId));
  };
  return { result, retry, correct };
}

function countOf(result: SourceAddResult): number | undefined {
  // Undefined rather than 0, so that a failure isn't counted as an empty catalogue. With 10 films,
  // 5 series and 100 channels the count is 115.
  if (result.outcome !== 'success') return undefined;
  return result.movieCount + result.seriesCount + result.channelCount;
}
