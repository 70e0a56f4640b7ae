import {
  InvalidCodeError,
  InvalidEmailError,
  PasswordTooShortError,
  ValueValidationError,
} from '../../core/errors/value_validation_errors.ts';

const EMAIL = /^[a-zA-Z0-9._%+-]+@[a-zA-Z0-9.-]+\.[a-zA-Z]{2,}$/;
const CODE = /^\d{6}$/;
const SHORTEST_PASSWORD = 8;

/** An address as the backend knows it: in small letters, nothing around it. */
export class EmailAddress {
  private constructor(readonly value: string) {}

  static parse(text: string): EmailAddress {
    const address = text.trim();
    if (address === '') throw new InvalidEmailError('email is empty');
    if (!EMAIL.test(address)) throw new InvalidEmailError('invalid email');
    return new EmailAddress(address.toLowerCase());
  }

  static tryParse(text: string): EmailAddress | undefined {
    return orNone(() => EmailAddress.parse(text));
  }
}

/** A new password. In logs and reports it is stars. */
export class Password {
  private constructor(readonly value: string) {}

  static parse(text: string): Password {
    // An emoji counts as one character.
    if (Array.from(text).length < SHORTEST_PASSWORD) throw new PasswordTooShortError();
    return new Password(text);
  }

  static tryParse(text: string): Password | undefined {
    return orNone(() => Password.parse(text));
  }

  toString(): string {
    return '***';
  }

  toJSON(): string {
    return '***';
  }
}

/** The six digits of a mail. */
export class VerificationCode {
  private constructor(readonly value: string) {}

  static parse(text: string): VerificationCode {
    const code = text.trim();
    if (!CODE.test(code)) throw new InvalidCodeError();
    return new VerificationCode(code);
  }

  static tryParse(text: string): VerificationCode | undefined {
    return orNone(() => VerificationCode.parse(text));
  }
}

/** None for a value that breaks its rule. */
export function orNone<Value>(parse: () => Value): Value | undefined {
  try {
    return parse();
  } catch (error) {
    if (error instanceof ValueValidationError) return undefined;
    throw error;
  }
}
