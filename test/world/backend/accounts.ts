import { BackendAccount } from './account.ts';

export interface Mail {
  readonly to: string;
  readonly subject: string;
  readonly code: string;
}

/** Everybody who has an account, and the mails that people get. */
export class BackendAccounts {
  /** The newest first. */
  readonly mails: Mail[] = [];
  private readonly accounts: BackendAccount[] = [];
  private count = 0;

  find(email: unknown): BackendAccount | undefined {
    return this.accounts.find(({ user }) => user.email === email);
  }

  /** With one profile, which its owner is to name. */
  register(email: string, password: string): BackendAccount {
    const account = this.add(email, password);
    account.user.email_verified = false;
    account.addProfile(`${account.user.id}-first`, 'Profile 1');
    return account;
  }

  add(email: string, password: string): BackendAccount {
    const account = new BackendAccount(`user-${++this.count}`, email, password);
    this.accounts.push(account);
    return account;
  }

  remove(account: BackendAccount): void {
    this.accounts.splice(this.accounts.indexOf(account), 1);
  }

  sendCode(to: string, subject: string): void {
    const code = String(Math.floor(Math.random() * 1e6)).padStart(6, '0');
    this.mails.unshift({ to, subject, code });
  }

  /** Takes a code that was mailed to this address; each is good once, and only the newest. */
  takeCode(to: string, subject: string, code: unknown): boolean {
    const mail = this.mails.find((each) => each.to === to && each.subject === subject);
    if (!mail || mail.code !== code) return false;
    this.mails.splice(this.mails.indexOf(mail), 1);
    return true;
  }
}
