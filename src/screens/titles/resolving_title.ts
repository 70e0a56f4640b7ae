import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import type { LaunchPage } from '../../player/launch/playback_launcher.tsx';

/** Opens or plays what was found. */
type Start = (page: LaunchPage) => Promise<void> | void;

/** The title that was pressed and for which something to play is still being looked for. */
export class ResolvingTitleNotifier extends Notifier<string | undefined> {
  private end?: () => void;

  build(): undefined {
    return undefined;
  }

  /**
   * Looks for something to start from a page. Nothing starts when meanwhile another title was pressed or
   * anything else was opened.
   */
  async resolve(page: MountedPage, key: string, find: () => Promise<Start>): Promise<void> {
    if (this.state === key || !page.isTop) return;
    this.end?.();
    let isWanted = true;
    const end = (): void => {
      isWanted = false;
      stopListening();
      if (this.end !== end) return;
      this.end = undefined;
      this.state = undefined;
    };
    const stopListening = page.router.subscribe(() => {
      if (!page.isTop) end();
    });
    this.end = end;
    this.state = key;
    try {
      const start = await find();
      if (isWanted) await start({ router: page.router, isMounted: () => isWanted });
    } finally {
      end();
    }
  }
}

export const homeResolvingItemProvider = notifierProvider<
  string | undefined,
  ResolvingTitleNotifier
>(ResolvingTitleNotifier);
