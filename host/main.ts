/*
 * Starts the program as its arguments say; a failure is explained on the error output and ends the
 * process with code 1.
 */
import { type StartOptions, readArguments } from './program/arguments.ts';
import { start } from './program/start.ts';
import { explainFailure } from './program/start_error.ts';

let options: StartOptions | undefined;
try {
  options = readArguments(process.argv.slice(2));
  await start(options);
} catch (error) {
  console.error(explainFailure(error, options?.dataFolder ?? ''));
  process.exit(1);
}
