/*
 * Checked values for a profile's name and PIN: the constructors are private, so an instance comes
 * only from parse, which throws on bad text, or from tryParse, which goes through parse.
 */
import {
  InvalidPinError,
  InvalidProfileNameError,
} from '../../core/errors/value_validation_errors.ts';
import { orNone } from '../auth/credentials.ts';

const LONGEST_NAME = 32;
const PIN = /^\d{4}$/;

export class ProfileName {
  private constructor(readonly value: string) {}

  static parse(text: string): ProfileName {
    const name = text.trim();
    if (name === '') throw new InvalidProfileNameError('is empty');
    // Counts UTF-16 units after trimming: 32 letters with spaces around them pass, while 17 emoji
    // of two units each make 34 and fail.
    if (name.length > LONGEST_NAME) throw new InvalidProfileNameError('exceeds 32 characters');
    if (/[<>/\\|]/.test(name)) throw new InvalidProfileNameError('contains invalid characters');
    return new ProfileName(name);
  }

  static tryParse(text: string): ProfileName | undefined {
    return orNone(() => ProfileName.parse(text));
  }
}

/** Four digits. In logs and reports they are stars. */
export class ProfilePin {
  private constructor(readonly value: string) {}

  static parse(text: string): ProfilePin {
    if (!PIN.test(text)) throw new InvalidPinError();
    return new ProfilePin(text);
  }

  static tryParse(text: string): ProfilePin | undefined {
    return orNone(() => ProfilePin.parse(text));
  }

  toString(): string {
    return '****';
  }

  /**
   * JSON.stringify calls this, so the digits are reached only through value.
   */
  toJSON(): string {
    return '****';
  }
}
