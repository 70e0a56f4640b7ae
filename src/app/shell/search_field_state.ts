import { timerProvider } from '../../core/environment/timer.ts';
import { liveSearchQueryProvider } from '../../live/channels/live_search_query.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

const SETTLING_MS = 320;

interface SearchFieldState {
  readonly text: string;
  /** What suggestions are looked for: follows the text when the typing pauses. */
  readonly settledText: string;
  readonly isDismissed: boolean;
  readonly highlightedIndex: number;
}

/** What stands in the shell's search field, and whether suggestions may show below it. */
export class SearchFieldNotifier extends Notifier<SearchFieldState> {
  private path = '';
  private stopSettling = () => {};

  build(): SearchFieldState {
    this.ref.onDispose(() => this.stopSettling());
    this.ref.listen(liveSearchQueryProvider, (query) => {
      if (this.path === '/live') this.fill(query);
    });
    return { text: '', settledText: '', isDismissed: false, highlightedIndex: -1 };
  }

  /** The field shows what the page on top was searched for. */
  follow(path: string, query: string): void {
    const previous = this.path;
    this.path = path;
    if (path === previous && path !== '/search') return;
    if (path === '/live') this.fill(this.ref.read(liveSearchQueryProvider));
    else if (path === '/search') this.fill(query);
    else if (previous === '/live' && path !== '/player') this.fill('');
    else if (path === '/home' || path.startsWith('/settings')) this.fill('');
  }

  type(text: string): void {
    if (text === this.state.text) return;
    this.change({ text, highlightedIndex: -1 });
    this.stopSettling();
    this.stopSettling = this.ref.read(timerProvider)(SETTLING_MS, () => {
      if (this.path === '/live') this.ref.read(liveSearchQueryProvider.notifier).set(text);
      this.reopen();
    });
  }

  reopen(): void {
    this.change({ settledText: this.state.text, isDismissed: false, highlightedIndex: -1 });
  }

  dismiss(): void {
    this.close();
    // The list of channels must not stay behind what the field says.
    if (this.path === '/live') this.ref.read(liveSearchQueryProvider.notifier).set(this.state.text);
  }

  highlight(highlightedIndex: number): void {
    this.change({ highlightedIndex });
  }

  /** Nobody typed this, so nothing is suggested for it. */
  private fill(text: string): void {
    if (text === this.state.text) return;
    this.close();
    this.change({ text });
  }

  private close(): void {
    this.stopSettling();
    this.change({ isDismissed: true, highlightedIndex: -1 });
  }

  private change(part: Partial<SearchFieldState>): void {
    this.state = { ...this.state, ...part };
  }
}

export const searchFieldProvider = notifierProvider<SearchFieldState, SearchFieldNotifier>(
  SearchFieldNotifier,
);
