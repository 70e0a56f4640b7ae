/*
 * Wraps the pages in activity tracking and shell settings, and lays pills, the update prompt and
 * notifications over them. Everything shown depends on four provider values: background activity
 * and its labels go to the shell settings, while the surface and playback decide which overlays
 * appear.
 */
import type { ReactNode } from 'react';
import { ActivityTrackerGate } from '../../core/analytics/activity_tracker_gate.tsx';
import { activityTrackerProvider } from '../../core/analytics/activity_tracker_provider.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import {
  backgroundActivityLabelsProvider,
  hasBackgroundActivityProvider,
} from '../../core/notifications/app_activities.ts';
import { ActivityPill } from '../../orvy_design/notices/activity_pill.tsx';
import { AppNotificationOverlay } from '../../orvy_design/notices/app_notification_overlay.tsx';
import { ShellSettingsScope } from '../../orvy_design/shells/shell_settings_scope.tsx';
import type { Layers } from '../../platform/navigator/router.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { UpdatePill } from '../../updates/update_pill.tsx';
import { UpdatePrompt } from '../../updates/update_prompt.tsx';
import { isPlayingProvider } from './is_playing.ts';

/** What lies around and over the pages of the app itself. */
export function RootOverlays({ layers, children }: { layers: Layers; children: ReactNode }) {
  const isBusy = useProvider(hasBackgroundActivityProvider);
  const surface = useProvider(appSurfaceProvider);
  // While something plays, neither the update pill nor the update prompt is rendered; both come
  // back when it ends.
  const isPlaying = useProvider(isPlayingProvider);
  const taskLabels = useProvider(backgroundActivityLabelsProvider);
  // The notification overlay stands outside the playback condition, so messages can still appear
  // during playback. The activity pill is for TV alone.
  return (
    <ActivityTrackerGate tracker={useProvider(activityTrackerProvider)}>
      <ShellSettingsScope isBusy={isBusy} taskLabels={taskLabels}>
        {children}
        {surface === 'tv' && <ActivityPill />}
        {!isPlaying && (
          <>
            <UpdatePill />
            <UpdatePrompt layers={layers} />
          </>
        )}
        <AppNotificationOverlay surface={surface} />
      </ShellSettingsScope>
    </ActivityTrackerGate>
  );
}
