import { statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const program = fileURLToPath(import.meta.url);

/** Tells this build from any other, also from one that was installed in its place meanwhile. */
export const OWN_BUILD = `${program} ${statSync(program).mtimeMs}`;
