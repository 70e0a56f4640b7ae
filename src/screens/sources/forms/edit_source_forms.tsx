import { useState } from 'react';
import { useTexts } from '../../../core/texts/use_texts.ts';
import {
  updateM3uSource,
  updateStremioAddon,
  updateXtreamSource,
} from '../../../indexing/editing/update_source.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { AddonField } from './addon_field.tsx';
import { PlaylistFields } from './playlist_fields.tsx';
import { SourceForm } from './source_form.tsx';
import { useSourceForm } from './use_source_form.ts';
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
  const [typed, setTyped] = useState({ name, baseUrl, username, password });
  const { submit, ...form } = useSourceEdit(source.id);
  const save = () =>
    submit(typed.baseUrl, (providers) => updateXtreamSource(providers, source.id, typed));
  return (
    <SourceForm {...form} onSubmit={save}>
      <XtreamFields value={typed} onChanged={setTyped} onSubmitted={save} />
    </SourceForm>
  );
}

function EditM3uSource({ source }: EditFormProps) {
  const { name, configValues } = source;
  const [typed, setTyped] = useState({ name, playlistUrl: configValues['m3uUrl'] ?? '' });
  const { submit, ...form } = useSourceEdit(source.id);
  const save = () =>
    submit(typed.playlistUrl, (providers) => updateM3uSource(providers, source.id, typed));
  return (
    <SourceForm {...form} onSubmit={save}>
      <PlaylistFields value={typed} onChanged={setTyped} onSubmitted={save} />
    </SourceForm>
  );
}

function EditStremioAddon({ source }: EditFormProps) {
  const [addonUrl, setAddonUrl] = useState(source.configValues['baseUrl'] ?? '');
  const { submit, ...form } = useSourceEdit(source.id);
  const save = () =>
    submit(addonUrl, (providers) => updateStremioAddon(providers, source.id, addonUrl));
  return (
    <SourceForm {...form} onSubmit={save}>
      <AddonField value={addonUrl} onChanged={setAddonUrl} onSubmitted={save} />
    </SourceForm>
  );
}

/** Saves what was typed and goes back to the source, which may have another id then. */
function useSourceEdit(sourceId: string) {
  const { sourcePages: words } = useTexts();
  const providers = useProviders();
  const router = useRouter();
  const { isBusy, errorText, isShown, submit } = useSourceForm();
  return {
    submitLabel: words.save,
    isBusy,
    errorText,
    submit: (url: string, update: (reader: typeof providers) => Promise<SourceRecord>): void => {
      submit(url, async () => {
        const { id } = await update(providers);
        if (!isShown()) return;
        const isBelow = id === sourceId && router.pop();
        if (!isBelow) router.go(`/settings/sources/${encodeURIComponent(id)}`);
      });
    },
  };
}
