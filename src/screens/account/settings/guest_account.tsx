/*
 * Starts with the typed form, or on a TV with the device code, which gives way to the form once
 * email is chosen and doesn't come back. The address is kept here, above the form, and so outlasts
 * a change of mode.
 */
import { useState } from 'react';
import { RaisedFormCard } from '../../../orvy_design/panels/raised_form_card.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { AccountForm } from '../account_form.tsx';
import type { AccountFormMode } from '../account_form_mode.ts';
import { DeviceCodeView } from '../device_code_view.tsx';

/** Signs a guest in; on a TV by phone, unless somebody wants to type. */
export function GuestAccount() {
  const isTv = useIsTvLayout();
  const [mode, setMode] = useState<AccountFormMode>('login');
  const [email, setEmail] = useState('');
  const [isTyping, setIsTyping] = useState(!isTv);
  return (
    <RaisedFormCard>
      {isTyping ? (
        <AccountForm
          key={mode}
          mode={mode}
          initialEmail={email}
          autofocus={isTv}
          onOtherMode={(typed) => {
            // The mode is also the form's key: changing it mounts a new form, which gets the
            // address back through initialEmail.
            setEmail(typed);
            setMode(mode === 'login' ? 'register' : 'login');
          }}
        />
      ) : (
        <DeviceCodeView saysHow onUseEmail={() => setIsTyping(true)} />
      )}
    </RaisedFormCard>
  );
}
