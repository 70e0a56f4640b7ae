/*
 * Turns a thrown value into plain data with packError and back into a live error with unpackError.
 * An Error travels with its name, message, stack, own fields and chain of causes, a DOMException
 * with name and message, and other values as a JSON copy or as text. unpackError finds the class
 * by name in a shared table, so registerErrorClass has to run before such an error is unpacked;
 * otherwise it becomes a plain Error that only bears the name.
 */
import { ChannelError, HostError, NoChannelHandlerError } from '../errors.ts';

/** An error as plain data. */
export type WireError =
  | { readonly kind: 'exception'; readonly name: string; readonly message: string }
  | {
      readonly kind: 'error';
      readonly name: string;
      readonly message: string;
      readonly stack?: string;
      readonly fields: Readonly<Record<string, unknown>>;
      readonly cause?: WireError;
    }
  | { readonly kind: 'value'; readonly value: unknown };

/**
 * Bounds the recursion of packError, so that errors which are each other's cause still pack: the
 * first error and eight causes, and the ninth cause is dropped.
 */
const MAX_CAUSES = 8;

const errorClasses = new Map<string, { readonly prototype: Error }>(
  Object.entries({
    RangeError,
    SyntaxError,
    TypeError,
    URIError,
    HostError,
    NoChannelHandlerError,
    ChannelError,
  }),
);

/** Errors with this `name` come over the border as this class; its constructor doesn't run again. */
export function registerErrorClass(name: string, errorClass: { readonly prototype: Error }): void {
  errorClasses.set(name, errorClass);
}

export function packError(error: unknown, causesLeft = MAX_CAUSES): WireError {
  if (error instanceof DOMException) {
    return { kind: 'exception', name: error.name, message: error.message };
  }
  if (!(error instanceof Error))
    return { kind: 'value', value: plainField(error) ?? String(error) };
  const { name, message, stack, cause, ...fields } = error;
  const hasCause = cause !== undefined && causesLeft > 0;
  return {
    kind: 'error',
    name,
    message,
    stack,
    fields: Object.fromEntries(
      Object.entries(fields)
        .map(([key, value]) => [key, plainField(value)] as const)
        .filter(([, value]) => value !== undefined),
    ),
    ...(hasCause && { cause: packError(cause, causesLeft - 1) }),
  };
}

export function unpackError(packed: WireError): unknown {
  if (packed.kind === 'value') return packed.value;
  if (packed.kind === 'exception') return new DOMException(packed.message, packed.name);
  const cause = packed.cause && { cause: unpackError(packed.cause) };
  const error = new Error(packed.message, cause);
  const errorClass = errorClasses.get(packed.name);
  if (errorClass) Object.setPrototypeOf(error, errorClass.prototype);
  // A class that sets its name as a field in its constructor has none on its prototype, so the
  // name is still "Error" here and has to be defined on the instance.
  if (error.name !== packed.name) {
    Object.defineProperty(error, 'name', { value: packed.name, configurable: true });
  }
  if (packed.stack) error.stack = packed.stack;
  return Object.assign(error, packed.fields);
}

/** A copy of what can cross the border; none for anything else, since an error must always arrive. */
function plainField(value: unknown): unknown {
  if (typeof value === 'function' || typeof value === 'bigint') return undefined;
  try {
    return JSON.parse(JSON.stringify(value)) as unknown;
  } catch {
    return undefined;
  }
}
