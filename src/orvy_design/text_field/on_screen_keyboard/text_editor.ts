/** Edits the text of an input the way keys on the screen do: at its cursor. */
export class TextEditor {
  private input: HTMLInputElement | null = null;
  private readonly listeners = new Set<() => void>();

  /** Hears of what people type, not of what the app sets. */
  constructor(private readonly onTyped: (text: string) => void) {}

  readonly attach = (input: HTMLInputElement | null): void => {
    this.input = input;
  };

  get text(): string {
    return this.input?.value ?? '';
  }

  get cursor(): number {
    return this.input?.selectionEnd ?? this.text.length;
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  setText(text: string): void {
    if (this.input) this.input.value = text;
    this.notify();
  }

  focus(): void {
    this.input?.focus({ preventScroll: true });
  }

  blur(): void {
    this.input?.blur();
  }

  insert(text: string): void {
    this.replace(this.input?.selectionStart ?? this.cursor, this.cursor, text);
  }

  deleteBackwards(): void {
    const start = this.input?.selectionStart ?? this.cursor;
    this.replace(start === this.cursor ? this.previousStop(start) : start, this.cursor, '');
  }

  clear(): void {
    this.replace(0, this.text.length, '');
  }

  moveCursor(direction: 'left' | 'right'): void {
    const to = direction === 'left' ? this.previousStop(this.cursor) : this.nextStop(this.cursor);
    this.input?.setSelectionRange(to, to);
    this.notify();
  }

  /** For a change that the input made by itself. */
  readonly reportTyped = (): void => {
    this.onTyped(this.text);
    this.notify();
  };

  private replace(start: number, end: number, text: string): void {
    this.input?.setRangeText(text, start, end, 'end');
    this.reportTyped();
  }

  /** Some characters are two units long. */
  private previousStop(position: number): number {
    const last = Array.from(this.text.slice(0, position)).at(-1);
    return position - (last?.length ?? 0);
  }

  private nextStop(position: number): number {
    const [next] = this.text.slice(position);
    return position + (next?.length ?? 0);
  }

  private notify(): void {
    for (const listener of this.listeners) listener();
  }
}
