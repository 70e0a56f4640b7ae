/*
 * Shows the dialogs in the workbench, opened by buttons inside a router, which they need for their
 * layer. Two buttons ask a question in either tone and write the answer below. The others open a
 * dialog with a password and a simulated wait, and a plain panel; what those are closed with is
 * ignored.
 */
import { useState, type ReactNode } from 'react';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { InRouter } from '../../workbench/in_router.tsx';
import { Column } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton } from '../controls/button.tsx';
import { OrvyTextField } from '../text_field/orvy_text_field.tsx';
import { ConfirmDialog } from './confirm_dialog.tsx';
import { PanelDialog } from './panel_dialog.tsx';
import { askToConfirm, showDialog } from './show_dialog.tsx';

/**
 * How long the pretended deletion keeps its dialog busy.
 */
const SAVING_MS = 2000;

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Dialogs',
    render: () => (
      <InRouter>
        <Openers />
      </InRouter>
    ),
  },
];

function Openers(): ReactNode {
  const router = useRouter();
  // Undefined until the first question is answered, which leaves the output empty instead of
  // reading "Cancelled".
  const [answer, setAnswer] = useState<boolean>();
  // The promise ends when the dialog is gone, so the answer appears after it has closed.
  const ask = async (tone: 'neutral' | 'destructive', detail?: string) =>
    setAnswer(
      await askToConfirm(router, {
        title: 'Delete this source?',
        message: 'The source Salon and its indexed data will be permanently deleted.',
        detail,
        confirmLabel: 'Delete',
        tone,
      }),
    );
  return (
    <Column>
      <FilledButton onPressed={() => void ask('destructive')}>Destructive</FilledButton>
      <FilledButton onPressed={() => void ask('neutral', 'It can be added again.')}>
        Neutral
      </FilledButton>
      <FilledButton onPressed={() => void showDialog(router, (close) => <Slow close={close} />)}>
        One that takes a while
      </FilledButton>
      <FilledButton
        onPressed={() =>
          void showDialog(router, (close) => (
            <PanelDialog title="Another device plays">
              <p>Only one device can play this at a time.</p>
              <FilledButton onPressed={() => close()}>Close</FilledButton>
            </PanelDialog>
          ))
        }
      >
        Panel
      </FilledButton>
      <output>{answer === undefined ? '' : answer ? 'Confirmed' : 'Cancelled'}</output>
    </Column>
  );
}

/**
 * Deleting stays disabled while the password is empty, as `onConfirm` is then undefined.
 */
function Slow({ close }: { close: () => void }) {
  const [isBusy, setIsBusy] = useState(false);
  const [password, setPassword] = useState('');
  // Busy is never reset: the state goes together with the dialog when the timer closes it.
  const save = () => {
    setIsBusy(true);
    setTimeout(close, SAVING_MS);
  };
  return (
    <ConfirmDialog
      title="Delete the account?"
      message="All profiles and what they watched will be gone."
      confirmLabel="Delete"
      tone="destructive"
      isBusy={isBusy}
      onConfirm={password === '' ? undefined : save}
      onCancel={close}
    >
      <OrvyTextField label="Password" obscureText value={password} onChanged={setPassword} />
    </ConfirmDialog>
  );
}
