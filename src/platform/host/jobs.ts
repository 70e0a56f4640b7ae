import type { PlainData } from './plain_data.ts';

export interface JobOptions {
  readonly signal?: AbortSignal;
  readonly onProgress?: (progress: PlainData) => void;
}

/** Long work away from the app's event loop. Result and error come back unchanged. */
export interface HostJobs {
  run(name: string, request: PlainData, options?: JobOptions): Promise<PlainData>;
}
