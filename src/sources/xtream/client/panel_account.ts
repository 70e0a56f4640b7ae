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

/** None unless all of it was given. People also paste the address of one of the panel's pages. */
export function panelAccountOf(config: SourceConfig): PanelAccount | undefined {
  const [server = ''] = (config['baseUrl'] ?? '').trim().split(/[?#]/);
  const baseUrl = typedAddress(server.replace(LAST_PAGE, ''), 'http');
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
