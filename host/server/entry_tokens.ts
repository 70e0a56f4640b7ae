import { randomBytes } from 'node:crypto';

/** Tokens that let a browser in, each good once, and where each leads. */
export class EntryTokens {
  private readonly pages = new Map<string, string>();

  create(page: string): string {
    const token = randomBytes(32).toString('hex');
    this.pages.set(token, page);
    return token;
  }

  /** None when the token is unknown or was used. */
  use(token: string): string | undefined {
    const page = this.pages.get(token);
    this.pages.delete(token);
    return page;
  }

  /** Those that nobody has used are good no more. */
  end(): void {
    this.pages.clear();
  }
}
