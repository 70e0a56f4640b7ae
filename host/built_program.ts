import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

type HostProgram = 'database_worker' | 'job_worker' | 'key_ring' | 'media_engine';

/** The built file of a program that runs beside the host; tests name the folder they built. */
export function builtProgram(name: HostProgram): string {
  const folder = process.env.ORVY_HOST_BUILD ?? dirname(fileURLToPath(import.meta.url));
  return join(folder, `${name}.js`);
}
