/*
 * Checks where the focus goes when the button that holds it disappears. Editor keeps the profile
 * in state, and a plain button there clears isProtected, as a removed PIN would. The focusable
 * picture beside PinLinks gives the focus a wrong place to land.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../platform/testing/test_root.ts';
import { TvPageFocusable } from '../../tv_focus/tv_page_focusable.tsx';
import { PinLinks } from './pin_links.tsx';

const { render } = testRoot();

const paula = { id: 'paula', name: 'Paula', avatarKey: '', isProtected: true, isDefault: false };

function Editor() {
  const [profile, setProfile] = useState(paula);
  return (
    <>
      <button onClick={() => setProfile({ ...paula, isProtected: false })}>Unprotect</button>
      <PinLinks profile={profile} name="Paula" newPin="" onPinChosen={() => undefined} />
      <TvPageFocusable borderRadius={0}>
        <div style={{ height: 20 }}>Picture</div>
      </TvPageFocusable>
    </>
  );
}

test('a remote that has removed the PIN is on what sets one, not on a picture nearby', async () => {
  render(onPage(<Editor />, { surface: 'tv' }));
  const remove = page.getByRole('button', { name: 'Remove the PIN' });
  await expect.element(remove).toBeVisible();
  // The focus has to be on the very button that is about to go.
  (remove.element() as HTMLElement).focus();
  await expect.element(remove).toHaveFocus();
  // A click() from script doesn't move the focus as a pointer would, so it is still on the old
  // button when that one is taken away.
  (page.getByRole('button', { name: 'Unprotect' }).element() as HTMLElement).click();
  await expect.element(page.getByRole('button', { name: 'Protect with a PIN' })).toHaveFocus();
});
