import type { RootOptions } from 'react-dom/client';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';

/** The browser's way to say that it went on a frame later. */
const HARMLESS_MESSAGE = /^ResizeObserver loop/;

/** Errors that nobody caught: printed by ourselves, since the browser would not redact them. */
export function installErrorHooks(target: Window): void {
  target.addEventListener('error', (event) => {
    event.preventDefault();
    if (!HARMLESS_MESSAGE.test(event.message)) reportUncaught(event.error ?? event.message);
  });
  target.addEventListener('unhandledrejection', (event) => {
    event.preventDefault();
    reportUncaught(event.reason);
  });
}

function reportUncaught(error: unknown): void {
  console.error(error);
  AppErrorReporter.report(error, 'platform_dispatcher', { fatal: true });
}

/** For every root of React. */
export const reactErrorHooks: RootOptions = {
  onCaughtError: reportViewError,
  onUncaughtError: reportViewError,
  onRecoverableError: reportViewError,
};

function reportViewError(error: unknown, { componentStack }: { componentStack?: string }): void {
  console.error(error, componentStack ?? '');
  const extras = { library: 'react', context: componentStack ?? null };
  AppErrorReporter.report(error, 'react_root', { extras });
}
