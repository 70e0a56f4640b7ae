import { typedAddress } from '../../../platform/address/typed_address.ts';
import type { SourceConfig } from '../../records/source_config.ts';

const LAST_PAGE = /(\/\w+\.php)?\/?$/i;

/** What it takes to reach an account on a panel. */
export interface PanelAccount {
  /** Without the "/" at its end. */
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
}

/** The panel's own address. People also paste that of one of its pages, which may hold their password. */
export function panelServer(typed: string): string {
  const [page = ''] = typed.trim().split(/[?#]/);
  return typedAddress(page.replace(LAST_PAGE, ''), 'http');
}

/** None unless all of it was given. */
export function panelAccountOf(config: SourceConfig): PanelAccount | undefined {
  const baseUrl = panelServer(config['baseUrl'] ?? '');
  const username = (config['username'] ?? '').trim();
  const password = (config['password'] ?? '').trim();
  return baseUrl && username && password ? { baseUrl, username, password } : undefined;
}

/** The address of one of the panel's pages, which all want to know who asks. */
export function panelAddress(
  { baseUrl, username, password }: PanelAccount,
  page: string,
  parameters: Readonly<Record<string, string>> = {},
): string {
  const query = new URLSearchParams({ username, password, ...parameters });
  return `${baseUrl}/${page}?${query.toString()}`;
}
