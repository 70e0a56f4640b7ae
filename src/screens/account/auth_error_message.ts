import { PinLostError } from '../../account/profiles/guarded_profile.ts';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { useHasBackend } from '../../core/backend/use_has_backend.ts';
import { describeErrorMessage } from '../../core/errors/describe_error.ts';
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { useTexts } from '../../core/texts/use_texts.ts';

/** What a form asks for, which tells what a refusal means. */
export type AuthForm = 'credentials' | 'password' | 'code';

/** What went wrong, in the words of a form of the account. */
export function authErrorMessage(texts: OrvyL10n, error: unknown, form: AuthForm): string {
  const { account } = texts;
  if (error instanceof PinLostError) return texts.profiles.pinLost;
  switch (error instanceof OrvyApiException ? error.code : '') {
    case 'UNAUTHENTICATED':
      return form === 'credentials' ? account.wrongCredentials : account.wrongPassword;
    case 'CONFLICT':
      return form === 'credentials' ? account.addressTaken : texts.errors.conflict;
    case 'VALIDATION_ERROR':
      return form === 'code' ? account.wrongCode : texts.errors.invalidInformation;
    default:
      return describeErrorMessage(texts, error);
  }
}

/** The same for views, which also know an Orvy that was started without a backend. */
export function useAuthErrorMessage(form: AuthForm): (error: unknown) => string {
  const texts = useTexts();
  const hasBackend = useHasBackend();
  return (error) => (hasBackend ? authErrorMessage(texts, error, form) : texts.account.noBackend);
}
