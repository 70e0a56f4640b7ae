/*
 * Opens the question once unaskedUpdateProvider yields a manifest, and draws nothing itself. After
 * the answer, askToUpdate remembers the build and invalidates that provider, which ends the
 * question for this build.
 */
import { useEffect, useRef } from 'react';
import { reportFailureUnawaited } from '../core/reporting/report_failure_unawaited.ts';
import type { Layers } from '../platform/navigator/router.ts';
import { useProvider, useProviders } from '../platform/providers/react.tsx';
import { askToUpdate, unaskedUpdateProvider } from './ask_to_update.tsx';

/** Asks about a new version, over whatever page is open. */
export function UpdatePrompt({ layers }: { layers: Layers }) {
  const providers = useProviders();
  const { value: manifest } = useProvider(unaskedUpdateProvider);
  // Each check brings the same manifest anew.
  const isAsking = useRef(false);
  useEffect(() => {
    if (!manifest || isAsking.current) return;
    isAsking.current = true;
    // Not wanted means that the confirming button does not get the focus.
    const asking = askToUpdate(providers, layers, manifest, { isWanted: false });
    reportFailureUnawaited(
      asking.finally(() => {
        // Runs after a failure too; otherwise no later version could be asked about.
        isAsking.current = false;
      }),
      'app_update_question',
    );
  }, [providers, layers, manifest]);
  return null;
}
