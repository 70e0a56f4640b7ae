/**
 * The four kinds that tell apart what a source offers.
 */
export type MediaKind = 'movie' | 'series' | 'episode' | 'live';
