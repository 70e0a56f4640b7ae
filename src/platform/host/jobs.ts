import type { PlainData } from './plain_data.ts';

export interface JobOptions {
  readonly signal?: AbortSignal;
  readonly onProgress?: (progress: PlainData) => void;
  /**
   * Goes on without the page that asked for it, and answers all who ask for the same meanwhile. Such a
   * job tells no progress and can't be aborted.
   */
  readonly isShared?: boolean;
}

/** Long work away from the app's event loop. Result and error come back unchanged. */
export interface HostJobs {
  run(name: string, request: PlainData, options?: JobOptions): Promise<PlainData>;
}
