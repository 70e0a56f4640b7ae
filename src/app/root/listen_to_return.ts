/** Calls the listener whenever somebody comes back to the app, also from a window beside it. */
export function listenToReturn(page: Window, listener: () => void): () => void {
  const { document } = page;
  const check = () => {
    if (document.visibilityState === 'visible') listener();
  };
  document.addEventListener('visibilitychange', check);
  // A window that another one merely stood beside was never hidden.
  page.addEventListener('focus', check);
  return () => {
    document.removeEventListener('visibilitychange', check);
    page.removeEventListener('focus', check);
  };
}
