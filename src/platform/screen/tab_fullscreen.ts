// Outside of a browser there is no document, and no screen to fill.
const { document: page } = globalThis as { document?: Document };

/** The full screen of a page in somebody's browser, for which only a press of its user can ask. */
export const tabFullscreen = {
  async enter(): Promise<void> {
    await page?.documentElement.requestFullscreen();
  },

  async leave(): Promise<void> {
    if (page?.fullscreenElement) await page.exitFullscreen();
  },

  /** Also when its user leaves it in the browser's own way. */
  listen(listener: (isFullscreen: boolean) => void): () => void {
    const tell = (): void => listener(page?.fullscreenElement !== null);
    page?.addEventListener('fullscreenchange', tell);
    return () => page?.removeEventListener('fullscreenchange', tell);
  },
};
