/*
 * Clicks a button with a telling label while crash reports run, then checks that the label is in
 * nothing handed to the host.
 */
import { expect, test, vi } from 'vitest';
import type { HostHttp } from '../../platform/host/http.ts';
import type { CrashReportConfig } from './crash_report_config.ts';
import { applyCrashReportsSetting, configureCrashReports } from './crash_reports.ts';
import { reportHandledError } from './report_handled_error.ts';

test('a report tells nothing of what was clicked: labels name channels and people', async () => {
  // Sending fails, yet the mock still records each request with its body.
  const send = vi.fn<HostHttp['send']>().mockRejectedValue(new Error('offline'));
  const config = { enabled: true, dsn: `https://${'a'.repeat(32)}@ingest.partner.test/42` };
  configureCrashReports(config as CrashReportConfig, { send });
  await applyCrashReportsSetting(true);

  const button = document.createElement('button');
  button.ariaLabel = 'Channel Nine';
  document.body.append(button);
  button.click();
  reportHandledError(new Error('later'));

  const sent = () => send.mock.calls.map(([{ body }]) => String(body)).join();
  // Waits for the error first: a missing label would prove nothing while nothing was sent.
  await vi.waitFor(() => expect(sent()).toContain('later'));
  expect(sent()).not.toContain('Channel Nine');
});
