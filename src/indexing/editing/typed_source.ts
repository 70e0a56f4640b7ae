/*
 * Turns what somebody typed into the name and configuration that a source keeps, without reading
 * or storing anything. The edit functions fill the fields that weren't given with blanks, send all
 * through the same clean-up as a new source, and then drop what was only filled in. Addons need
 * the present records as well, because an address that is already known must lead to its existing
 * record.
 */
import type { SourceConfig } from '../../sources/records/source_config.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { wholeAddonAddress } from '../../sources/stremio/client/addon_address.ts';
import { panelServer } from '../../sources/xtream/client/panel_account.ts';

export interface TypedXtreamAccount {
  readonly baseUrl: string;
  readonly name: string;
  readonly username: string;
  readonly password: string;
}

export interface TypedPlaylist {
  readonly playlistUrl: string;
  readonly name: string;
}

/** What somebody typed, as a source keeps it. */
export interface TypedSource {
  readonly type: SourceKind;
  readonly name: string;
  readonly configValues: SourceConfig;
}

/**
 * A name of nothing but spaces is empty after trimming and gets the default.
 */
export function typedXtreamAccount(typed: TypedXtreamAccount): TypedSource {
  return {
    type: SourceKind.xtream,
    name: typed.name.trim() || 'My Xtream source',
    configValues: {
      baseUrl: panelServer(typed.baseUrl),
      username: typed.username.trim(),
      password: typed.password.trim(),
    },
  };
}

export function typedPlaylist({ playlistUrl, name }: TypedPlaylist): TypedSource {
  return {
    type: SourceKind.m3u,
    name: name.trim() || 'My M3U',
    configValues: { m3uUrl: playlistUrl.trim() },
  };
}

/** What somebody changed of a source. All else stays as it is by then: other devices may change it, too. */
export interface SourceEdit {
  /**
   * Undefined keeps the present name.
   */
  readonly name?: string;
  readonly configValues: SourceConfig;
}

/**
 * With { password: ' new ' } the result has no name and the configValues { password: 'new' }.
 */
export function editedXtreamAccount(changes: Partial<TypedXtreamAccount>): SourceEdit {
  const { name, ...config } = changes;
  const typed = typedXtreamAccount({
    name: '',
    baseUrl: '',
    username: '',
    password: '',
    ...changes,
  });
  // Asks for the key, not the value: a field that was given as empty text counts as changed, a
  // filled-in blank doesn't.
  const values = Object.entries(typed.configValues).filter(([key]) => key in config);
  return {
    name: name === undefined ? undefined : typed.name,
    configValues: Object.fromEntries(values),
  };
}

export function editedPlaylist(changes: Partial<TypedPlaylist>): SourceEdit {
  const typed = typedPlaylist({ name: '', playlistUrl: '', ...changes });
  return {
    name: changes.name === undefined ? undefined : typed.name,
    configValues: changes.playlistUrl === undefined ? {} : typed.configValues,
  };
}

/** The same addon always has the same record, however its address is written, or was when it came. */
export function addonConfig(
  addonUrl: string,
  present: readonly SourceRecord[],
): { readonly baseUrl: string; readonly recordId: string } {
  const baseUrl = wholeAddonAddress(addonUrl);
  const same = present.find(
    ({ type, configValues }) =>
      type === SourceKind.stremio && wholeAddonAddress(configValues['baseUrl'] ?? '') === baseUrl,
  );
  return { baseUrl, recordId: same?.id ?? `stremio:${baseUrl.replaceAll(/[^a-z0-9]/g, '_')}` };
}
