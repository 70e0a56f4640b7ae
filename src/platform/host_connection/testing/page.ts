/*
 * Connects on load and leaves the connection on `globalThis`.
 */
import { connectHost } from '../connect_host.ts';

Object.assign(globalThis, { connection: connectHost() });
