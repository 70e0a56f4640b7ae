/** Holds the text of a field that is drawn elsewhere. */
export class TvTextFieldController {
  /** While it takes over what was typed there: that must not be sent back. */
  isApplyingNativeText = false;
  private readonly listeners = new Set<(text: string) => void>();

  constructor(private currentText: string) {}

  get text(): string {
    return this.currentText;
  }

  setText(text: string): void {
    if (text === this.currentText) return;
    this.currentText = text;
    for (const listener of this.listeners) listener(text);
  }

  applyNativeText(text: string): void {
    this.isApplyingNativeText = true;
    try {
      this.setText(text);
    } finally {
      this.isApplyingNativeText = false;
    }
  }

  listen(listener: (text: string) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }
}
