export type HdrLabel = 'HDR10' | 'HLG';

/** Read from the transfer function of the picture, like "pq" or "arib-std-b67". */
export function hdrLabelOf(transfer: string | undefined): HdrLabel | undefined {
  const text = (transfer ?? '').toLowerCase();
  if (/pq|2084/.test(text)) return 'HDR10';
  return /hlg|b67/.test(text) ? 'HLG' : undefined;
}
