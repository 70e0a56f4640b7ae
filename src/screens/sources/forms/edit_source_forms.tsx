/*
 * Shows the form that fits a source's kind and saves what was changed in it. Each form keeps the
 * typed texts in its state and submits through `useSourceEdit`, which has the address checked and
 * completed before the update runs with it. For Xtream and M3U sources `changesOf` leaves only the
 * texts that differ, so that an update doesn't name what was left alone. After a successful update
 * the router leads back to the source.
 */
import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import {
  updateM3uSource,
  updateStremioAddon,
  updateXtreamSource,
} from '../../../indexing/editing/update_source.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { addonAddress } from '../../../sources/stremio/client/addon_address.ts';
import { panelServer } from '../../../sources/xtream/client/panel_account.ts';
import { AddonField } from './addon_field.tsx';
import { PlaylistFields } from './playlist_fields.tsx';
import { SourceForm } from './source_form.tsx';
import { type NeededTexts, useSourceForm } from './use_source_form.ts';
import { XtreamFields } from './xtream_fields.tsx';

interface EditFormProps {
  /** As it was when the form opened: what is typed isn't overwritten. */
  readonly source: SourceRecord;
}

/** None for a kind that nobody can add. */
export function EditSourceForm({ source }: EditFormProps) {
  switch (source.type) {
    case SourceKind.xtream:
      return <EditXtreamSource source={source} />;
    case SourceKind.m3u:
      return <EditM3uSource source={source} />;
    case SourceKind.stremio:
      return <EditStremioAddon source={source} />;
    default:
      return null;
  }
}

function EditXtreamSource({ source }: EditFormProps) {
  const { name, configValues } = source;
  const { baseUrl = '', username = '', password = '' } = configValues;
  const stored = { name, baseUrl, username, password };
  // Only the first render uses this value: another `source` later on doesn't reset the fields.
  const [typed, setTyped] = useState({ ...stored, baseUrl: panelServer(baseUrl) });
  const { submit, isIncomplete, ...form } = useSourceEdit(source.id);
  const save = () => {
    // The name isn't among the needed texts, so it may be left empty.
    const others = [typed.username, typed.password];
    // The completed address takes the place of the typed one before the comparison, so that
    // leaving out the scheme doesn't count as a change by itself.
    submit({ address: typed.baseUrl, usualScheme: 'http', others }, (providers, address) =>
      updateXtreamSource(providers, source.id, changesOf(stored, { ...typed, baseUrl: address })),
    );
  };
  return (
    <SourceForm {...form} onSubmit={save}>
      <XtreamFields
        value={typed}
        isIncomplete={isIncomplete}
        onChanged={setTyped}
        onSubmitted={save}
      />
    </SourceForm>
  );
}

function EditM3uSource({ source }: EditFormProps) {
  const { name, configValues } = source;
  // Stored as `m3uUrl`, but called `playlistUrl` in the form and the update. A missing address
  // becomes an empty text, which is refused on submit.
  const shown = { name, playlistUrl: configValues['m3uUrl'] ?? '' };
  const [typed, setTyped] = useState(shown);
  const { submit, isIncomplete, ...form } = useSourceEdit(source.id);
  const save = () =>
    submit({ address: typed.playlistUrl, usualScheme: 'http' }, (providers, address) =>
      updateM3uSource(providers, source.id, changesOf(shown, { ...typed, playlistUrl: address })),
    );
  return (
    <SourceForm {...form} onSubmit={save}>
      <PlaylistFields
        value={typed}
        isIncomplete={isIncomplete}
        onChanged={setTyped}
        onSubmitted={save}
      />
    </SourceForm>
  );
}

function EditStremioAddon({ source }: EditFormProps) {
  const [addonUrl, setAddonUrl] = useState(source.configValues['baseUrl'] ?? '');
  const { submit, isIncomplete, ...form } = useSourceEdit(source.id);
  // The address is the only text here, so it goes to the update whether or not it was changed.
  const save = () =>
    submit({ address: addonAddress(addonUrl), usualScheme: 'https' }, (providers, address) =>
      updateStremioAddon(providers, source.id, address),
    );
  return (
    <SourceForm {...form} onSubmit={save}>
      <AddonField
        value={addonUrl}
        isIncomplete={isIncomplete}
        onChanged={setAddonUrl}
        onSubmitted={save}
      />
    </SourceForm>
  );
}

/** Another device may have changed the rest since the form opened. */
function changesOf<Texts extends object>(shown: Texts, typed: Texts): Partial<Texts> {
  // With `{ name: 'TV', username: 'anna' }` shown and `{ name: 'TV', username: 'bob' }` typed, the
  // result is `{ username: 'bob' }`. Equal texts give an empty object.
  const texts = new Map<string, unknown>(Object.entries(shown));
  const changes = Object.entries(typed).filter(([field, text]) => text !== texts.get(field));
  return Object.fromEntries(changes) as Partial<Texts>;
}

type UpdateSource = (providers: Reader, address: string) => Promise<SourceRecord>;

/** Saves what was typed and goes back to the source, which may have another id then. */
function useSourceEdit(sourceId: string) {
  const { sourcePages: words } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const { isShown, submit, ...form } = useSourceForm();
  return {
    ...form,
    submitLabel: words.save,
    // Takes the place of the shared `submit`. When `update` rejects, the navigation below is
    // skipped and the form stays open with the error.
    submit: (needed: NeededTexts, update: UpdateSource): void => {
      submit(needed, async (address) => {
        const { id } = await update(providers, address);
        // Somebody may have left during the update, and must not be pulled away from where they
        // are now.
        if (!isShown()) return;
        // Going back is tried only if the id is unchanged, as the page below belongs to the old
        // one. With a new id, or when `pop` returns false, the source's page is opened by its
        // address.
        const isBelow = id === sourceId && router.pop();
        if (!isBelow) router.go(`/settings/sources/${encodeURIComponent(id)}`);
      });
    },
  };
}
