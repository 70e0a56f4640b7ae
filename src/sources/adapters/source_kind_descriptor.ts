/*
 * Describes each kind of source as constant data: which kind it is, its label and description, and
 * what it can offer. An adapter carries one of these descriptors, and its `kind` becomes the key
 * under which the app looks the adapter up.
 */
import { SourceKind } from '../records/source_kind.ts';

export interface SourceKindCapabilities {
  readonly live: boolean;
  readonly movies: boolean;
  readonly series: boolean;
  readonly guide: boolean;
  readonly catchup: boolean;
}

export interface SourceKindDescriptor {
  readonly kind: SourceKind;
  /** For developers; screens have texts of their own. */
  readonly label: string;
  readonly description: string;
  readonly capabilities: SourceKindCapabilities;
}

/**
 * The Xtream and M3U descriptors share this one object, so a capability changed here changes for
 * both.
 */
const EVERYTHING = { live: true, movies: true, series: true, guide: true, catchup: true };

export const xtreamDescriptor: SourceKindDescriptor = {
  kind: SourceKind.xtream,
  label: 'Xtream Codes',
  description: 'Compatibilite Xtream pour live, VOD et series.',
  capabilities: EVERYTHING,
};

export const m3uDescriptor: SourceKindDescriptor = {
  kind: SourceKind.m3u,
  label: 'M3U URL',
  description: 'Playlistes M3U distantes pour live et VOD.',
  capabilities: EVERYTHING,
};

export const stremioDescriptor: SourceKindDescriptor = {
  kind: SourceKind.stremio,
  label: 'Stremio',
  description: 'Streaming via addons Stremio (VOD et séries).',
  capabilities: { live: false, movies: true, series: true, guide: false, catchup: false },
};
