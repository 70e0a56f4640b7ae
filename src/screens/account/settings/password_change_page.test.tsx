/*
 * Fills in the real page in a browser against a fake credentials API. Three faulty submissions
 * must each show their own message and send nothing; then a good one must send once and close the
 * page. All of them use the same rendered form, so every submission fills all three fields anew.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import {
  type CredentialsApi,
  credentialsApiProvider,
} from '../../../account/auth/credentials_api.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { overrideValue } from '../../../platform/providers/providers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { PasswordChangePage } from './password_change_page.tsx';

const { render } = testRoot();

test('a new password is sent once it is long enough and was typed twice alike', async () => {
  const changePassword = vi.fn<CredentialsApi['changePassword']>(async () => undefined);
  // Holds one method only, so the page may call nothing else on it here.
  const api = { changePassword } as unknown as CredentialsApi;
  const overrides = [overrideValue(credentialsApiProvider, api)];
  const onClose = vi.fn<() => void>();
  render(onPage(<PasswordChangePage onClose={onClose} />, { surface: 'mobile', overrides }));
  const submit = async (current: string, password: string, repeated: string) => {
    await page.getByLabelText('Current password').fill(current);
    // Without exact, this label would also match the field "New password again".
    await page.getByLabelText('New password', { exact: true }).fill(password);
    await page.getByLabelText('New password again').fill(repeated);
    await page.getByRole('button', { name: 'Change password' }).click();
  };
  const fault = page.getByRole('alert');

  await submit('', 'long enough', 'long enough');
  await expect.element(fault).toHaveTextContent('Enter your password.');
  await submit('old', 'short', 'short');
  await expect.element(fault).toHaveTextContent('at least 8 characters');
  // The last two letters are swapped: long enough, but not alike.
  await submit('old', 'long enough', 'long enouhg');
  await expect.element(fault).toHaveTextContent('do not match');
  expect(changePassword).not.toHaveBeenCalled();

  await submit('old', 'long enough', 'long enough');
  // Sending is asynchronous, so the click returns before the page has closed.
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  const sent = { currentPassword: 'old', newPassword: { value: 'long enough' } };
  // The nested array stands for exactly one call with one argument.
  expect(changePassword.mock.calls).toMatchObject([[sent]]);
});
