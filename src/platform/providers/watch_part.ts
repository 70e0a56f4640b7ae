import type { AsyncProvider } from './async_provider.ts';
import type { Ref } from './ref.ts';

/**
 * Awaits a value and watches only a part of it. That it arrives is no change, nor is a reload that fails;
 * the wait fails when there never was a value, and then its arrival is one.
 */
export async function watchPart<Value, Part>(
  ref: Ref,
  source: AsyncProvider<Value>,
  select: (value: Value) => Part,
): Promise<Part> {
  // Holds on to it meanwhile.
  ref.watch(source, () => null);
  try {
    await ref.read(source.future);
  } catch (error) {
    if (!ref.watch(source, ({ hasValue }) => hasValue)) throw error;
  }
  return ref.watch(source, ({ value }) => select(value as Value));
}
