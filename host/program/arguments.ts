/*
 * Turns the words of the command line into checked options. The words are first split by name,
 * which refuses unknown ones, and then each text goes through a function of its own that returns
 * the value or throws a StartError. An option that was left out gets a default or stays undefined.
 */
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import type { DeviceKind } from '../../src/platform/host/device.ts';
import { defaultDataFolder } from './data_folder.ts';
import { StartError } from './start_error.ts';

/**
 * Typed as plain strings so that includes takes any text, while satisfies still lets only device
 * kinds into the list.
 */
const SURFACES: readonly string[] = ['tv', 'mobile', 'desktop'] satisfies DeviceKind[];
const HIGHEST_PORT = 65_535;

export interface StartOptions {
  readonly dataFolder: string;
  readonly surface?: DeviceKind;
  /** 0 takes any free port. */
  readonly port: number;
  /**
   * Has no slash at its end.
   */
  readonly backend?: string;
  /** Where the pictures of films and series are, in place of their public server. */
  readonly images?: string;
  readonly window: boolean;
  /** The page that the window opens. */
  readonly page: string;
}

/** Reads the words behind `npm start --`; a wrong one ends in a `StartError` that names it. */
export function readArguments(words: readonly string[]): StartOptions {
  const values = parse(words);
  return {
    dataFolder: values.data === undefined ? defaultDataFolder() : dataFolder(values.data),
    surface: surface(values.surface),
    port: port(values.port),
    backend: server('--backend', values.backend),
    images: server('--images', values.images),
    window: !values['no-window'],
    page: values.workbench ? '/workbench.html' : '/',
  };
}

function parse(words: readonly string[]) {
  try {
    return parseArgs({
      args: [...words],
      options: {
        surface: { type: 'string' },
        data: { type: 'string' },
        port: { type: 'string' },
        backend: { type: 'string' },
        images: { type: 'string' },
        'no-window': { type: 'boolean' },
        workbench: { type: 'boolean' },
      },
    }).values;
  } catch (error) {
    // Keeps the first sentence or line of the parser's message and drops the advice that may
    // follow.
    const [reason] = (error as Error).message.split(/\. |\n/);
    throw new StartError(
      `${reason}. Options: --surface tv|mobile|desktop --data DIR --port N --backend URL --images URL --no-window`,
    );
  }
}

function dataFolder(text: string): string {
  // resolve would turn an empty name into the current folder.
  if (text === '') throw new StartError('--data needs the name of a folder.');
  return resolve(text);
}

function surface(text: string | undefined): DeviceKind | undefined {
  // Undefined passes through, so the caller can tell that nobody chose.
  if (text === undefined || SURFACES.includes(text)) return text as DeviceKind | undefined;
  throw new StartError(`--surface is tv, mobile or desktop, not "${text}".`);
}

function port(text: string | undefined): number {
  const number = Number(text ?? 0);
  // The digits are checked since Number also takes "1e3" or " 80 ". 70000 passes that check but is
  // above the highest port.
  if (text !== undefined && (!/^\d+$/.test(text) || number > HIGHEST_PORT)) {
    throw new StartError(`--port is a number from 0 to ${HIGHEST_PORT}, not "${text}".`);
  }
  return number;
}

function server(option: string, text: string | undefined): string | undefined {
  if (text === undefined) return undefined;
  const isWeb = URL.canParse(text) && /^https?:$/.test(new URL(text).protocol);
  if (!isWeb) throw new StartError(`${option} is an http or https address, not "${text}".`);
  // Paths are put right behind it.
  return text.replace(/\/+$/, '');
}
