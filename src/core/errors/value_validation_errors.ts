/** A value that a person or another program gave breaks a rule. Its text is the rule alone. */
export abstract class ValueValidationError extends Error {
  /**
   * Leaves out the "Name: " that Error puts in front. errorText relies on this, because it calls
   * String() on errors whose name isn't "Error".
   */
  override toString(): string {
    return this.message;
  }
}

export interface PlaybackHolder {
  readonly device?: string;
  readonly profile?: string;
}

/** Another device of the account plays already. */
export class PlaybackConflictException extends ValueValidationError {
  override readonly name = 'PlaybackConflictException';
  readonly code = 'PLAYBACK_CONFLICT';
  readonly device?: string;
  readonly profile?: string;

  /**
   * Without a holder, both fields stay undefined and the message has to do alone.
   */
  constructor(message: string, { device, profile }: PlaybackHolder = {}) {
    super(message);
    this.device = device;
    this.profile = profile;
  }
}

/**
 * The class states the rule but checks nothing; whoever throws it has done the check. The other
 * classes here work the same way.
 */
export class InvalidCodeError extends ValueValidationError {
  override readonly name = 'InvalidCodeError';
  constructor() {
    super('code must be 6 digits');
  }
}

export class NegativePositionError extends ValueValidationError {
  override readonly name = 'NegativePositionError';
  constructor() {
    super('position is negative');
  }
}

export class EmptyIdentifierError extends ValueValidationError {
  override readonly name = 'EmptyIdentifierError';
  constructor(label: string) {
    // The label begins the sentence: requireNonEmptyId(' ', 'source id') throws "source id is
    // empty".
    super(`${label} is empty`);
  }
}

export class InvalidPinError extends ValueValidationError {
  override readonly name = 'InvalidPinError';
  constructor() {
    super('pin must be 4 digits');
  }
}

export class InvalidProfileNameError extends ValueValidationError {
  override readonly name = 'InvalidProfileNameError';
  /**
   * The type allows just the endings that complete the sentence, as in "profile name exceeds 32
   * characters".
   */
  constructor(fault: 'is empty' | 'exceeds 32 characters' | 'contains invalid characters') {
    super(`profile name ${fault}`);
  }
}

export class PasswordTooShortError extends ValueValidationError {
  override readonly name = 'PasswordTooShortError';
  constructor() {
    super('password must be at least 8 characters');
  }
}

/** "email is empty" or "invalid email". */
export class InvalidEmailError extends ValueValidationError {
  /**
   * It has no constructor, so unlike its siblings it takes its text from the caller.
   */
  override readonly name = 'InvalidEmailError';
}
