/*
 * Puts the notice pill, the notification overlay and the snack bars on show as workbench items, so
 * that they can be tried by hand. The first item is interactive: its buttons push notifications
 * through the provider and snack bars through the host's context, while the overlay gets the
 * surface that the workbench passes in. The second is a static row of pill variants whose buttons
 * do nothing.
 */
import download from '@material-symbols/svg-400/rounded/download-fill.svg';
import { useState } from 'react';
import {
  AppNotificationKind,
  appNotificationsProvider,
} from '../../core/notifications/app_notification_queue.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { Column, Row } from '../../workbench/layout.tsx';
import type { WorkbenchItem } from '../../workbench/workbench_item.ts';
import { FilledButton, TextButton } from '../controls/button.tsx';
import { AppNoticeCard } from './app_notice_card.tsx';
import { AppNotificationOverlay } from './app_notification_overlay.tsx';
import { SnackBarHost } from './snack_bar_host.tsx';
import { useAppSnackBar } from './use_app_snack_bar.ts';

const doNothing = () => {};

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Notices and snack bars',
    // The host has to wrap the buttons, because useAppSnackBar reads its context and the default
    // context shows nothing.
    render: ({ surface }) => (
      <SnackBarHost>
        <Column>
          <ShowNotices />
          <ShowSnackBars />
        </Column>
        <AppNotificationOverlay surface={surface} />
      </SnackBarHost>
    ),
  },
  {
    name: 'Notice pill',
    render: () => (
      <Column>
        <AppNoticeCard label="Synchronisation" isBusy />
        <AppNoticeCard label="Guide: 42 %" isBusy progress={0.42} />
        <AppNoticeCard label="All is up to date" icon={download} />
        <AppNoticeCard label="Version 1.4 is ready to be installed" icon={download}>
          <TextButton onPressed={doNothing}>Later</TextButton>
          <FilledButton onPressed={doNothing}>Install</FilledButton>
        </AppNoticeCard>
      </Column>
    ),
  },
];

/** One kind after the other. */
function ShowNotices() {
  const providers = useProviders();
  const [count, setCount] = useState(0);
  const show = () => {
    // The new count only counts from the next render, so the first press still shows notice 0. The
    // kinds go round by the remainder: with three of them, notice 3 would have the first kind
    // again.
    setCount(count + 1);
    providers.read(appNotificationsProvider.notifier).show({
      id: `notice ${count}`,
      kind: AppNotificationKind.values[count % AppNotificationKind.values.length] ?? 'info',
      // Built from the localisation handed in, not from a text fixed when the button is pressed.
      titleBuilder: ({ localeName }) =>
        localeName === 'fr'
          ? `Source « Salon ${count} » indisponible`
          : `Source "Salon ${count}" unavailable`,
      messageBuilder: ({ sourceErrors }) => sourceErrors.AUTH_FAILED,
      durationMs: 8000,
    });
  };
  return <FilledButton onPressed={show}>Show a notice</FilledButton>;
}

function ShowSnackBars() {
  const showAppSnackBar = useAppSnackBar();
  // The follow-up is shown without an action, so undoing ends there.
  const undo = { actionLabel: 'Undo', onAction: () => showAppSnackBar('It is back') };
  return (
    <Row>
      <FilledButton onPressed={() => showAppSnackBar('Saved')}>Show a snack bar</FilledButton>
      <FilledButton onPressed={() => showAppSnackBar('France 2 removed from your channels', undo)}>
        One with an action
      </FilledButton>
    </Row>
  );
}
