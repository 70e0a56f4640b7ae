/*
 * Holds the state that links the steps of the import. Without a key the sign-in shows, with a key
 * but no choice the picker, and with a choice the run. Nothing here clears either value, so the
 * steps only go forward.
 */
import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { StremioAddonImportRow } from '../../../indexing/editing/import_stremio_addons.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { RaisedFormCard } from '../../../orvy_design/panels/raised_form_card.tsx';
import { StremioAddonPicker } from './stremio_addon_picker.tsx';
import { StremioImportRun } from './stremio_import_run.tsx';
import { StremioSignIn } from './stremio_sign_in.tsx';

/** Three steps: sign in, choose, import. The key to the account ends with the page. */
export function StremioImportPage() {
  const { stremioImport: words, sourcePages } = useTexts();
  const [authKey, setAuthKey] = useState<string>();
  // Used as the picker's React key: a retry that turns 0 into 1 mounts a new picker, whose effect
  // loads the addons again.
  const [tries, setTries] = useState(0);
  // Kept in state so that the run gets the same array on each render.
  const [chosen, setChosen] = useState<readonly StremioAddonImportRow[]>();
  return (
    <SettingsSubpageScaffold
      title={words.title}
      description={authKey === undefined ? words.importSignIn : undefined}
      backLabel={sourcePages.add}
    >
      {authKey === undefined && (
        <RaisedFormCard>
          <StremioSignIn onSignedIn={setAuthKey} />
        </RaisedFormCard>
      )}
      {authKey !== undefined && !chosen && (
        <StremioAddonPicker
          key={tries}
          authKey={authKey}
          onChosen={setChosen}
          onRetry={() => setTries(tries + 1)}
        />
      )}
      {chosen && <StremioImportRun rows={chosen} />}
    </SettingsSubpageScaffold>
  );
}
