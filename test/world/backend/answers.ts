/*
 * Builds the JSON answers and errors of the backend's routes and reads the JSON that requests
 * bring.
 */
import type { Answer, ReceivedRequest } from '../stand_in_server.ts';

export function jsonAnswer(value: unknown, status = 200): Answer {
  const headers = { 'content-type': 'application/json; charset=utf-8' };
  return { status, headers, body: JSON.stringify(value) };
}

/** How the backend words an error. */
export function refusal(status: number, code: string, message: string, details?: object): Answer {
  return jsonAnswer({ error: { code, message, details } }, status);
}

export function bodyOf({ body }: ReceivedRequest): Readonly<Record<string, unknown>> {
  // An empty body reads as an object without members; other text that is not JSON throws.
  return JSON.parse(body.toString() || '{}') as Record<string, unknown>;
}
