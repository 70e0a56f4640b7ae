/*
 * Covers what lies behind the pages while requests exist, and redraws when the first owner comes
 * or the last one goes.
 */
import { useSyncExternalStore } from 'react';
import styles from './tv_shell_layer.module.css';
import type { TvShellLayerRequests } from './tv_shell_layer_requests.ts';

/** Black as long as anybody asks for it. */
export function TvShellLayer({ requests }: { requests: TvShellLayerRequests }) {
  const isEmpty = useSyncExternalStore(requests.subscribe, () => requests.isEmpty);
  return !isEmpty && <div className={styles.layer} aria-hidden />;
}
