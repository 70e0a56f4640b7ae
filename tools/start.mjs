/*
 * Runs the host in this process with the command line's words.
 */
import { startOrvy } from './start_orvy.mjs';

await startOrvy(process.argv.slice(2));
