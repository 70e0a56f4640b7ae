const STAGING = '__orvy_staging__';

/** The rows of all sources that wait to take the place of old ones. */
export const STAGED_ROWS = `(source_id > '${STAGING}' AND source_id < '${STAGING}~')`;

/** Where the new rows of a source wait: no query asks for these ids. */
export function stagingSourceId(sourceId: string): string {
  return `${STAGING}:source:${sourceId}`;
}

export function stagingIdPrefix(sourceId: string): string {
  return `${STAGING}:id:${sourceId}:`;
}
