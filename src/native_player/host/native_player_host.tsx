/*
 * Draws the page that lies beneath a native player and ties one NativePlayerHostState to the life
 * of the component. Mounting starts that host, unmounting disposes of it, and the error message it
 * publishes decides between the waiting view and the one that offers a retry.
 */
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { ErrorRetryView } from '../../orvy_design/controls/error_retry_view.tsx';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { isHidden } from '../../platform/frames/visibility.ts';
import styles from './native_player_host.module.css';
import type { NativePlayerHostInputs } from './native_player_host_inputs.ts';
import { NativePlayerHostState } from './native_player_host_state.ts';

interface NativePlayerHostProps {
  readonly inputs: NativePlayerHostInputs;
  /** Lies under a channel. */
  readonly liveBackdrop?: ReactNode;
}

/** The app's own page under a native player. */
export function NativePlayerHost({ inputs, liveBackdrop }: NativePlayerHostProps) {
  const [host] = useState(() => new NativePlayerHostState(inputs));
  const errorMessage = useSyncExternalStore(host.listen, () => host.errorMessage);
  // With no dependency list this runs after each render, so a host that was created once still
  // gets later inputs. It stands before the starting effect, since effects of a component run in
  // order.
  useEffect(() => {
    host.changeInputs(inputs);
  });
  useEffect(() => {
    const resume = (): void => {
      if (!isHidden()) host.resume();
    };
    document.addEventListener('visibilitychange', resume);
    host.start();
    return () => {
      document.removeEventListener('visibilitychange', resume);
      host.dispose();
    };
  }, [host]);

  // An error goes before the backdrop, which would otherwise hide the way to retry.
  if (liveBackdrop && errorMessage === undefined) return liveBackdrop;
  return (
    <div className={styles.page}>
      {errorMessage === undefined ? (
        <BrandLoader tone="mono" size="xl" />
      ) : (
        <ErrorRetryView
          message={errorMessage}
          onClose={inputs.onExit}
          onRetry={() => host.retry()}
        />
      )}
    </div>
  );
}
