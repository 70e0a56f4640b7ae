import { EmptyIdentifierError } from './value_validation_errors.ts';

/** The trimmed identifier. The label says what it names: "source id", "profile id". */
export function requireNonEmptyId(text: string, label: string): string {
  const id = text.trim();
  if (id === '') throw new EmptyIdentifierError(label);
  return id;
}
