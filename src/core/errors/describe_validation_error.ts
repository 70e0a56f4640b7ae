/*
 * Gives a broken validation rule its translated message, chosen by class, and keeps the rule's own
 * text as the detail.
 */
import type { OrvyL10n } from '../texts/orvy_l10n.ts';
import type { ErrorDescription } from './error_description.ts';
import { errorDetailText } from './error_text.ts';
import {
  EmptyIdentifierError,
  InvalidCodeError,
  InvalidEmailError,
  InvalidPinError,
  InvalidProfileNameError,
  NegativePositionError,
  PasswordTooShortError,
  PlaybackConflictException,
  type ValueValidationError,
} from './value_validation_errors.ts';

export function describeValidationError(
  texts: OrvyL10n,
  error: ValueValidationError,
): ErrorDescription {
  // These errors print as their message alone, so an InvalidPinError has the detail "pin must be 4
  // digits", without its class name.
  return { message: messageOf(texts, error), detail: errorDetailText(error) };
}

/**
 * The tested classes extend ValueValidationError directly and not one another, so their order is
 * free. A subclass without a line here gets somethingWentWrong.
 */
function messageOf({ errors }: OrvyL10n, error: ValueValidationError): string {
  if (error instanceof PlaybackConflictException) return errors.playbackConflict;
  if (error instanceof InvalidCodeError) return errors.invalidCode;
  if (error instanceof NegativePositionError) return errors.invalidPosition;
  if (error instanceof EmptyIdentifierError) return errors.invalidIdentifier;
  if (error instanceof InvalidPinError) return errors.invalidPin;
  if (error instanceof InvalidProfileNameError) return errors.invalidProfileName;
  if (error instanceof PasswordTooShortError) return errors.passwordTooShort;
  if (error instanceof InvalidEmailError) return errors.invalidEmail;
  return errors.somethingWentWrong;
}
