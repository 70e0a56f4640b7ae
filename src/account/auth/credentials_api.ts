/*
 * Sends an account's password, address and deletion requests as POSTs below /v1/auth/. Addresses,
 * codes and new passwords mostly arrive as values that were checked when parsed, so nothing is
 * validated here. Two tasks take two calls, the first of which has a code mailed that the second
 * hands back: resetting a password and confirming an address.
 */
import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import type { AccountUser } from '../../core/session/account_session.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { readAccountUser } from './account_user.ts';
import type { EmailAddress, Password, VerificationCode } from './credentials.ts';

interface ResetPasswordRequest {
  readonly email: EmailAddress;
  readonly code: VerificationCode;
  readonly newPassword: Password;
}

/**
 * The current password stays plain text, since Password would refuse one of fewer than eight
 * characters before the backend could judge it.
 */
interface PasswordChange {
  /** As it was typed. */
  readonly currentPassword: string;
  readonly newPassword: Password;
}

const SIGNED_IN = { authenticated: true };

/** What people do with their password and address, and the end of an account. */
export class CredentialsApi {
  constructor(private readonly client: ApiClient) {}

  /** Has a code mailed, if the address has an account. */
  requestPasswordReset(email: EmailAddress): Promise<void> {
    return this.post('password/forgot', { email: email.value });
  }

  /**
   * Each `.value` is needed: a Password put into the body as it is would turn into '***' in the
   * JSON.
   */
  resetPassword({ email, code, newPassword }: ResetPasswordRequest): Promise<void> {
    return this.post('password/reset', {
      email: email.value,
      code: code.value,
      new_password: newPassword.value,
    });
  }

  changePassword({ currentPassword, newPassword }: PasswordChange): Promise<void> {
    const body = { current_password: currentPassword, new_password: newPassword.value };
    return this.post('password/change', body, SIGNED_IN);
  }

  /** Has a code mailed to the signed-in user. */
  sendEmailVerification(): Promise<void> {
    return this.post('email-verification/send', undefined, SIGNED_IN);
  }

  /**
   * Uses postJson because the answer matters here: it is the user, read anew with its
   * `emailVerified`.
   */
  async confirmEmailVerification(email: string, code: VerificationCode): Promise<AccountUser> {
    const body = { email, code: code.value };
    return readAccountUser(await this.client.postJson('/v1/auth/email-verification/confirm', body));
  }

  deleteAccount(password: string): Promise<void> {
    return this.post('account/delete', { password }, SIGNED_IN);
  }

  private post(path: string, body?: JsonObject, options?: typeof SIGNED_IN): Promise<void> {
    return this.client.postNoResult(`/v1/auth/${path}`, body, options);
  }
}

export const credentialsApiProvider = provider(
  (ref) => new CredentialsApi(ref.watch(apiClientProvider)),
);
