/** What is used of the service's client: loaded only when crash reports start. */
export {
  addBreadcrumb,
  browserTracingCoreIntegration,
  captureException,
  close,
  createTransport,
  getClient,
  getGlobalScope,
  init,
  startBrowserTracingNavigationSpan,
  withScope,
} from '@sentry/browser';
