const NAME = 'orvy_key';

/**
 * What the host knows this page by, besides its cookie. It comes once, behind the page's address, and is
 * kept where no other port of this machine can read it.
 */
export function pageKey(): string {
  const { hash, pathname, search } = location;
  if (hash) {
    localStorage.setItem(NAME, hash.slice(1));
    history.replaceState(history.state, '', pathname + search);
  }
  return localStorage.getItem(NAME) ?? '';
}
