/*
 * Shows the app's brand and version above a card whose rows lead to the legal texts, the community
 * link and the update check. The community row reads its link from a provider and stays away while
 * there is none. A tap on it either opens a dialog with a QR code or hands the link to the device,
 * depending on the layout, and reports the tap to analytics.
 */
import forum from '@material-symbols/svg-400/rounded/forum-fill.svg';
import gavel from '@material-symbols/svg-400/rounded/gavel-fill.svg';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../../core/analytics/analytics_service.ts';
import { AppRuntimeInfo } from '../../../core/environment/app_runtime_info.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BrandTitle } from '../../../orvy_design/brand/brand_title.tsx';
import { FilledButton } from '../../../orvy_design/controls/button.tsx';
import { PanelDialog } from '../../../orvy_design/dialogs/panel_dialog.tsx';
import { showDialog } from '../../../orvy_design/dialogs/show_dialog.tsx';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { IconBadge } from '../../../orvy_design/rows/icon_badge.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../../tv_focus/tv_layout.ts';
import { QrCode } from '../../account/qr_code.tsx';
import styles from './about_page.module.css';
import { communityLinkProvider } from './community_link.ts';
import { UpdateRow } from './update_row.tsx';

export function AboutPage() {
  const { settings: words } = useTexts();
  const router = useRouter();
  // The version line calls a hook from inside the markup. That works because this return is
  // reached on every render; behind a condition it would change the order of hooks.
  return (
    <SettingsSubpageScaffold title={words.about}>
      <div className={styles.orvy}>
        <BrandTitle height={48} tone="color" />
        <p>{words.aboutOrvy}</p>
        <p className={styles.version}>{useVersion()}</p>
      </div>
      <SectionCard>
        <SettingsRow
          label="about:legal"
          leading={<IconBadge icon={gavel} size={36} />}
          title={words.legal}
          hasChevron
          onTap={() => void router.push('/settings/legal')}
        />
        <CommunityRow />
        <UpdateRow />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}

/**
 * The row that leads to the community, on TV by way of a code to scan. The link is undefined both
 * while it loads and when it could not be had, and the row is left out in both cases, so it can
 * appear a moment after the rest of the page.
 */
function CommunityRow() {
  const { settings: words } = useTexts();
  const isTv = useIsTvLayout();
  const router = useRouter();
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const { value: link } = useProvider(communityLinkProvider);
  // Stands below the hooks, since they must run in the same order whether or not there is a link.
  if (!link) return null;
  // The dialog is not awaited, so on TV the event is reported as soon as the dialog is asked for.
  // Elsewhere it is reported only once the device has taken the link: a rejection skips the event
  // and reaches the snack bar through the catch in onTap.
  const open = async (): Promise<void> => {
    // A TV has no browser for it: people open it on their phone.
    if (isTv) void showDialog(router, (close) => <CommunityCode link={link} onClose={close} />);
    else await providers.read(hostProvider).device.openOutside(link);
    const event = new AnalyticsEvent('community', 'discord_opened', 'about');
    providers.read(analyticsServiceProvider).trackEvent(event);
  };
  return (
    <SettingsRow
      label="about:community"
      leading={<IconBadge icon={forum} size={36} />}
      title={words.community}
      subtitle={words.communityDetail}
      hasChevron
      onTap={() => void open().catch(showErrorSnackBar)}
    />
  );
}

/**
 * The link stands beside the code as plain text too, for those who would rather type it. The close
 * button asks for the focus, so a remote can dismiss the dialog at once.
 */
function CommunityCode({ link, onClose }: { link: string; onClose: () => void }) {
  const { settings: words, common } = useTexts();
  return (
    <PanelDialog title={words.community}>
      <div className={styles.community}>
        <QrCode text={link} label={words.community} />
        <div>
          <h2>{words.community}</h2>
          <p>{words.communityScan}</p>
          <p>{link}</p>
          <FilledButton autoFocus onPressed={onClose}>
            {common.close}
          </FilledButton>
        </div>
      </div>
    </PanelDialog>
  );
}

function useVersion(): string {
  const { settings: words } = useTexts();
  // "1.4.0+57" gives version "1.4.0" and build "57". Without a plus sign the build falls back to
  // an empty string, and without any value both parts are empty, so the text function gets two
  // strings in every case.
  const [version = '', build = ''] = (AppRuntimeInfo.versionAndBuild ?? '').split('+');
  return words.versionAndBuild(version, build);
}
