/*
 * Fills the place of the shell when detection failed without ever giving a value. It shows the
 * error's details and offers a retry.
 */
import devicesOff from '@material-symbols/svg-400/rounded/devices_off-fill.svg';
import refresh from '@material-symbols/svg-400/rounded/refresh.svg';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { errorDetailText } from '../../core/errors/error_text.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { PageNotice } from '../routes/page_frame/page_notice.tsx';

/** Without a surface there is no shell to choose: it tries again. */
export function SurfaceUnknownNotice({ error }: { error: unknown }) {
  const { common, pages } = useTexts();
  const providers = useProviders();
  return (
    <PageNotice
      tone="error"
      icon={devicesOff}
      title={pages.surfaceUnknown}
      details={errorDetailText(error)}
      primaryAction={{
        label: common.retry,
        icon: refresh,
        focusId: 'boot:retry-surface',
        // Invalidating makes the detection run again. NavigationShell watches the same provider,
        // so a surface that is found replaces this notice without any further call.
        onPressed: () => providers.invalidate(surfaceDetectionProvider),
      }}
    />
  );
}
