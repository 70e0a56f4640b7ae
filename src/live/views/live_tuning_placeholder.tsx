import { type ReactNode, useEffect, useState } from 'react';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { useTvShellLayerRequests } from '../../orvy_design/shells/tv_shell_layer_requests.ts';
import { radii } from '../../orvy_design/theme/app_theme.ts';
import { TvFocusable } from '../../tv_focus/tv_focusable.tsx';
import styles from './live_tuning_placeholder.module.css';

/** Fills the screen while a channel is handed to its player. */
export function LiveTuningPlaceholder() {
  return (
    <LiveTuningHost>
      <div className={styles.black}>
        <div className={styles.loader}>
          <BrandLoader size="xl" />
        </div>
        <div className={styles.focus}>
          <TvFocusable
            region="tv-page"
            label="live:tuning"
            isEntryPoint
            priority={1000}
            borderRadius={radii.card}
          >
            {null}
          </TvFocusable>
        </div>
      </div>
    </LiveTuningHost>
  );
}

/** Has the TV's shell black around it, as it will be around the channel. */
function LiveTuningHost({ children }: { children: ReactNode }) {
  const requests = useTvShellLayerRequests();
  const [owner] = useState(() => ({}));
  useEffect(() => {
    requests?.add(owner);
    return () => requests?.remove(owner);
  }, [requests, owner]);
  return children;
}
