import type { HostJobs } from '../../src/platform/host/jobs.ts';
import type { Host } from '../../src/platform/host/host.ts';
import type { Running } from '../service.ts';
export async function createJobs(_host: Omit<Host, 'jobs'>): Promise<Running<HostJobs>> {
  throw new Error('not built yet');
}
