/*
 * Shows text fields in the workbench, inside a router, to be tried by hand. Each field is
 * controlled by state of the form, so typing, errors and changes from outside can all be seen.
 */
import link from '@material-symbols/svg-400/rounded/link.svg';
import { useState } from 'react';
import { InRouter } from '../../workbench/in_router.tsx';
import { Column } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton } from '../controls/button.tsx';
import { OrvyTextField } from './orvy_text_field.tsx';

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Text fields',
    render: () => (
      <InRouter>
        <Form />
      </InRouter>
    ),
  },
];

/**
 * The fields differ in what they show: one has a hint, an icon and a help text, one starts out
 * filled and one is obscured. A blank in the address, as in "a b", replaces the help text with the
 * error, and the button empties the password from outside its field.
 */
function Form() {
  const [address, setAddress] = useState('');
  const [user, setUser] = useState('Ann');
  const [password, setPassword] = useState('');
  return (
    <Column>
      <OrvyTextField
        label="Address"
        hint="http://"
        prefixIcon={link}
        inputMode="url"
        value={address}
        onChanged={setAddress}
        errorText={address.includes(' ') ? 'An address has no blanks.' : undefined}
        helperText="As your provider gave it to you"
      />
      <OrvyTextField label="User name" autoComplete="username" value={user} onChanged={setUser} />
      <OrvyTextField
        label="Password"
        autoComplete="current-password"
        obscureText
        value={password}
        onChanged={setPassword}
      />
      <FilledButton onPressed={() => setPassword('')}>Forget the password</FilledButton>
      <output>{address}</output>
    </Column>
  );
}
