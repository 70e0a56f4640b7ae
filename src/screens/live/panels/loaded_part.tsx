import icon from '@material-symbols/svg-400/rounded/live_tv.svg';
import type { ReactNode } from 'react';
import { LiveTuningPlaceholder } from '../../../live/views/live_tuning_placeholder.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { ErrorStatePanel } from '../../../orvy_design/state_panel/error_state_panel.tsx';
import type { AsyncProvider, Provider } from '../../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import styles from './panels.module.css';
import { StatusRoom } from './status_room.tsx';

interface LoadedPartProps<T> {
  readonly provider: AsyncProvider<T>;
  /** What is asked anew after a failure, when that isn't the provider itself. */
  readonly origin?: Provider<never>;
  /** Says what failed. */
  readonly title: string;
  readonly retryKey: string;
  readonly children: (value: T) => ReactNode;
}

/** Shows a value from its arrival on. Neither a reload nor its failure takes away what is shown: a channel may play in it. */
export function LoadedPart<T>(props: LoadedPartProps<T>) {
  const { provider, origin = provider, title, retryKey, children } = props;
  const providers = useProviders();
  const { hasValue, value, hasError, error } = useProvider(provider);
  if (hasValue) return children(value as T);
  if (!hasError) return <LiveLoader />;
  return (
    <StatusRoom>
      <ErrorStatePanel
        title={title}
        error={error}
        icon={icon}
        retryKey={retryKey}
        onRetry={() => providers.invalidate(origin)}
      />
    </StatusRoom>
  );
}

export function LiveLoader() {
  if (useIsTvLayout()) return <LiveTuningPlaceholder />;
  return (
    <div className={styles.loading}>
      <BrandLoader size="xl" />
    </div>
  );
}
