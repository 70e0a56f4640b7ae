export { AsyncValue } from './async_value.ts';
export { AsyncProvider, asyncProvider, streamProvider } from './async_provider.ts';
export { ProviderContainer, override, overrideFamily, overrideValue } from './container.ts';
export type { FailureObserver, Override } from './container.ts';
export { family, valueKey } from './family.ts';
export { AsyncNotifier, Notifier, asyncNotifierProvider, notifierProvider } from './notifier.ts';
export { provider, type Provider } from './provider.ts';
export type { Reader, Ref } from './ref.ts';
export { sameValue } from './same_value.ts';
