/** Whether no frames come: the window is hidden, or there is none. */
export function isHidden(): boolean {
  return typeof document === 'undefined' || document.visibilityState === 'hidden';
}

/** Calls the listener whenever the window gets hidden, and so stops its frames. */
export function listenToHiding(listener: () => void): () => void {
  if (typeof document === 'undefined') return () => {};
  const check = () => {
    if (isHidden()) listener();
  };
  document.addEventListener('visibilitychange', check);
  return () => document.removeEventListener('visibilitychange', check);
}
