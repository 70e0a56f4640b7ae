import type { SourceConfig } from '../../sources/records/source_config.ts';
import { SourceKind } from '../../sources/records/source_kind.ts';
import { addonAddress } from '../../sources/stremio/client/addon_address.ts';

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

export function typedXtreamAccount(typed: TypedXtreamAccount): TypedSource {
  return {
    type: SourceKind.xtream,
    name: typed.name.trim() || 'My Xtream source',
    configValues: {
      baseUrl: withoutLastSlash(typed.baseUrl.trim()),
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

/** The same addon always has the same record, however its address is written. */
export function addonConfig(addonUrl: string): {
  readonly baseUrl: string;
  readonly recordId: string;
} {
  const baseUrl = withoutLastSlash(
    addonAddress(addonUrl)
      .trim()
      .replace(/\/manifest\.json$/, ''),
  );
  return { baseUrl, recordId: `stremio:${baseUrl.replaceAll(/[^a-z0-9]/g, '_')}` };
}

function withoutLastSlash(address: string): string {
  return address.replace(/\/$/, '');
}
