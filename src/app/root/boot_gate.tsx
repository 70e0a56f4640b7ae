import { lazy, Suspense, useEffect, useState } from 'react';
import type { GateBootState } from './boot_state.ts';

const PATIENCE_MS = 250;

const BootGateContent = lazy(async () => {
  const module = await import('../routes/boot_gate_content.tsx');
  return { default: module.BootGateContent };
});

/** Loads a gate when one is needed. A wait that is over at once needs no loader. */
export function BootGate({ bootState }: { bootState: GateBootState }) {
  const [isNeeded, setIsNeeded] = useState(false);
  if (bootState.kind !== 'loading' && !isNeeded) setIsNeeded(true);
  useEffect(() => {
    const timer = setTimeout(() => setIsNeeded(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isNeeded) return null;
  return (
    <Suspense>
      <BootGateContent bootState={bootState} />
    </Suspense>
  );
}
