/*
 * Sends errors down both paths that end at the reporter: the callbacks handed to a React root, and
 * the listeners that installErrorHooks puts on an event target. Spies stand in for the reporter
 * and the console throughout, so nothing is sent or printed, and the tests compare what the spies
 * were called with.
 */
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import { installErrorHooks, reactErrorHooks } from './error_hooks.ts';

const report = vi.spyOn(AppErrorReporter, 'report').mockReturnValue();
const print = vi.spyOn(console, 'error').mockReturnValue();

// Forgets the calls but keeps the mocked result. Without it, the exact list in the second test
// would also hold the call of the first.
beforeEach(() => {
  report.mockClear();
  print.mockClear();
});

test('a view that fails is printed and reported with its place', async () => {
  const fault = new Error('broken view');
  function BrokenView(): never {
    throw fault;
  }
  const root = createRoot(document.createElement('div'), reactErrorHooks);
  root.render(<BrokenView />);
  // React renders some time after render() returns, so the report must be awaited.
  await vi.waitFor(() => expect(report).toHaveBeenCalledOnce());
  const context = expect.stringContaining('BrokenView') as string;
  expect(report).toHaveBeenCalledWith(fault, 'react_root', {
    extras: { library: 'react', context },
  });
  expect(print).toHaveBeenCalledWith(fault, context);
});

test('what nobody caught is fatal, and the browser does not print it once more', () => {
  const target = new EventTarget();
  installErrorHooks(target as Window);
  const error = new Error('late');
  const thrown = new ErrorEvent('error', { error, message: 'late', cancelable: true });
  const rejected = new PromiseRejectionEvent('unhandledrejection', {
    reason: error,
    promise: Promise.resolve(),
    cancelable: true,
  });
  // Carries no error, and its message matches the harmless pattern: three events give two reports.
  const harmless = new ErrorEvent('error', { message: 'ResizeObserver loop limit exceeded' });
  for (const event of [thrown, rejected, harmless]) target.dispatchEvent(event);
  expect(report.mock.calls).toEqual([
    [error, 'platform_dispatcher', { fatal: true }],
    [error, 'platform_dispatcher', { fatal: true }],
  ]);
  // This can only become true for events created as cancelable.
  expect([thrown.defaultPrevented, rejected.defaultPrevented]).toEqual([true, true]);
});
