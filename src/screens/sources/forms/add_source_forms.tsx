/*
 * Holds the forms that add a source, one for each kind, with AddSourceForm choosing between them.
 * A form keeps what is typed in its own state and hands the address, its usual scheme and a
 * function that does the adding to a submit, which calls that function with the completed address.
 * The Xtream and playlist forms go through useSourceAddition, while the addon form uses
 * useSourceForm and leads on by itself. useXtreamAddition serves two forms, since a playlist
 * address can turn out to belong to an Xtream account.
 */
import { useRef, useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import {
  addM3uSource,
  addStremioAddon,
  addXtreamSource,
} from '../../../indexing/editing/add_source.ts';
import type { TypedXtreamAccount } from '../../../indexing/editing/typed_source.ts';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import { addonAddress } from '../../../sources/stremio/client/addon_address.ts';
import { AddonField } from './addon_field.tsx';
import { PlaylistFields } from './playlist_fields.tsx';
import { SourceForm } from './source_form.tsx';
import { useSourceAddition } from './use_source_addition.ts';
import { useSourceForm } from './use_source_form.ts';
import { useXtreamSuggestion } from './use_xtream_suggestion.ts';
import { XtreamFields } from './xtream_fields.tsx';
import { XtreamSuggestionBanner } from './xtream_suggestion_banner.tsx';

interface AddFormProps {
  /** For a page that has the form in place; without it the form leads on by itself. */
  readonly onDone?: () => void;
}

export function canAddKind(kind: string): boolean {
  // Own keys only: with the in operator, an inherited name such as 'toString' would pass for a
  // kind.
  return Object.hasOwn(SourceKind, kind);
}

/** What is typed depends on the kind of source. */
export function AddSourceForm({ kind, onDone }: AddFormProps & { readonly kind: SourceKind }) {
  if (kind === SourceKind.xtream) return <AddXtreamSource onDone={onDone} />;
  if (kind === SourceKind.m3u) return <AddM3uSource onDone={onDone} />;
  // Whatever isn't Xtream or a playlist ends up here, so a further kind needs a line of its own
  // above.
  return <AddStremioAddon onDone={onDone} />;
}

function AddXtreamSource({ onDone }: AddFormProps) {
  const { sourcePages: words } = useTexts();
  const { add, isIncomplete, ...form } = useXtreamAddition(onDone);
  const [typed, setTyped] = useState({ baseUrl: '', name: '', username: '', password: '' });
  const submit = () => add(typed);
  return (
    <SourceForm {...form} submitLabel={words.addNow} onSubmit={submit}>
      <XtreamFields
        value={typed}
        isIncomplete={isIncomplete}
        onChanged={setTyped}
        onSubmitted={submit}
      />
    </SourceForm>
  );
}

function AddM3uSource({ onDone }: AddFormProps) {
  const { sourcePages: words } = useTexts();
  const providers = useProviders();
  const playlist = useSourceAddition(onDone);
  // A second addition beside the playlist's, for when the suggestion is accepted. The form is busy
  // while either of them is, and shows the playlist's error before the account's.
  const xtream = useXtreamAddition(onDone);
  const [typed, setTyped] = useState({ playlistUrl: '', name: '' });
  const banner = useRef<HTMLElement>(null);
  const later = useAfterNextFrame();
  const { suggestion, follow, accept, decline } = useXtreamSuggestion();
  // Adds the address as a playlist even while the suggestion shows; only Enter in the address
  // field leads to the banner first.
  const submit = () => {
    // trim only tests for blanks: '  ' gets the usual name, while ' Salon' is kept with its space.
    const name = typed.name.trim() ? typed.name : words.m3uName;
    playlist.submit(
      { address: typed.playlistUrl, usualScheme: 'http' },
      {
        kind: 'm3u',
        name,
        // This playlistUrl is the address that submit has completed. The one in typed may still
        // lack its scheme.
        add: (playlistUrl, options) => addM3uSource(providers, { playlistUrl, name }, options),
      },
    );
  };
  return (
    <SourceForm
      submitLabel={words.addNow}
      isBusy={playlist.isBusy || xtream.isBusy}
      errorText={playlist.errorText ?? xtream.errorText}
      onSubmit={submit}
    >
      <PlaylistFields
        value={typed}
        isIncomplete={playlist.isIncomplete}
        onChanged={(changed) => {
          setTyped(changed);
          // Changes of the name arrive here as well and mustn't set off the search for an account.
          // typed is still the value of this render, so the comparison holds after setTyped.
          if (changed.playlistUrl !== typed.playlistUrl) follow(changed.playlistUrl);
        }}
        onAddressEntered={() => {
          // Now the same press would choose it.
          if (suggestion) later(() => banner.current?.querySelector('button')?.focus());
          else submit();
        }}
        onSubmitted={submit}
      >
        {suggestion && (
          <XtreamSuggestionBanner
            ref={banner}
            onAccepted={() => {
              accept();
              // suggestion is the one this render was drawn with, so it can still be read after
              // accept. A blank name becomes the usual name of an Xtream source here, not that of
              // a playlist.
              const { server: baseUrl, username, password } = suggestion;
              xtream.add({ baseUrl, username, password, name: typed.name });
            }}
            onDeclined={decline}
          />
        )}
      </PlaylistFields>
    </SourceForm>
  );
}

function AddStremioAddon({ onDone }: AddFormProps) {
  const { sourcePages: words } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const { isIncomplete, isShown, submit: submitForm, ...form } = useSourceForm();
  const [addonUrl, setAddonUrl] = useState('');
  const submit = () =>
    submitForm({ address: addonAddress(addonUrl), usualScheme: 'https' }, async (address) => {
      const { id } = await addStremioAddon(providers, address);
      // The addon is added even if people leave the page meanwhile, but then they aren't pulled
      // away from where they went.
      if (!isShown()) return;
      if (onDone) onDone();
      else router.go(`/settings/sources/${encodeURIComponent(id)}`);
    });
  return (
    <SourceForm {...form} submitLabel={words.addNow} onSubmit={submit}>
      <AddonField
        value={addonUrl}
        isIncomplete={isIncomplete}
        onChanged={setAddonUrl}
        onSubmitted={submit}
      />
    </SourceForm>
  );
}

function useXtreamAddition(onDone: AddFormProps['onDone']) {
  const { sourcePages: words } = useTexts();
  const providers = useProviders();
  const { submit, ...form } = useSourceAddition(onDone);
  const add = (typed: TypedXtreamAccount) => {
    const name = typed.name.trim() ? typed.name : words.xtreamName;
    // Passed along with the address so that an empty one marks the form as incomplete. The name
    // isn't among them, because a blank one is replaced above.
    const others = [typed.username, typed.password];
    submit(
      { address: typed.baseUrl, usualScheme: 'http', others },
      {
        kind: 'xtream',
        name,
        // The order matters: baseUrl and name come after the spread, so the completed address and
        // the chosen name replace what was typed.
        add: (baseUrl, options) => addXtreamSource(providers, { ...typed, baseUrl, name }, options),
      },
    );
  };
  // Hands out add in place of submit, so callers give an account and needn't know how it is
  // submitted.
  return { ...form, add };
}
