/** The legal terms in force; who accepted older ones is asked again. */
export const LEGAL_VERSION = '2026-09-30';
