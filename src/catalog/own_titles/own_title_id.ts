const OWN_PREFIX = 'local:';

/** Whether only a source has the title. */
export function isOwnTitle(contentId: string): boolean {
  return contentId.startsWith(OWN_PREFIX);
}

/** The index entry that an id like "local:…" names. */
export function ownEntryId(contentId: string): string | undefined {
  return isOwnTitle(contentId) ? contentId.slice(OWN_PREFIX.length) : undefined;
}
