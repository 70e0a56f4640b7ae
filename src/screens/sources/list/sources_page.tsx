/*
 * Shows the user's sources under settings, or whatever stands in for them. The page subscribes to
 * the sources notifier and picks a card list, an invitation to add the first source, or an error
 * panel whose retry invalidates that provider. The card with the guides is there in each of these
 * states. Adding is offered in one place at a time: in the invitation while the list is empty,
 * otherwise as a row above the guides.
 */
import addFilled from '@material-symbols/svg-400/rounded/add-fill.svg';
import add from '@material-symbols/svg-400/rounded/add.svg';
import guide from '@material-symbols/svg-400/rounded/calendar_month-fill.svg';
import library from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SettingsSubpageScaffold } from '../../../orvy_design/pages/settings_subpage_scaffold.tsx';
import { ActionRow } from '../../../orvy_design/rows/action_row.tsx';
import { IconBadge } from '../../../orvy_design/rows/icon_badge.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../../orvy_design/rows/settings_row.tsx';
import { ErrorStatePanel } from '../../../orvy_design/state_panel/error_state_panel.tsx';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { SourceCardList } from './source_card_list.tsx';
import { useMarkIssuesSeen } from './use_mark_issues_seen.ts';

/** All sources in the user's order, and the ways to more of them. */
export function SourcesPage() {
  const { sourcePages: words } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  // Value and error are read side by side: if an error comes while a list is still held, the list
  // stays and the error panel doesn't show.
  const { value: sources, error } = useProvider(sourcesNotifierProvider);
  useMarkIssuesSeen();
  const openAdd = () => void router.push('/settings/sources/add');
  // False for an empty list and also while nothing is loaded. The invitation therefore tests for a
  // length of 0 itself, which undefined doesn't meet. With neither sources nor an error, only the
  // guides row is left.
  const hasSources = sources !== undefined && sources.length > 0;
  return (
    <SettingsSubpageScaffold
      title={words.sources}
      description={hasSources ? words.sourcesDescription : undefined}
    >
      {hasSources && <SourceCardList sources={sources} />}
      {sources?.length === 0 && (
        <OrvyStatePanel
          density="section"
          tone="invite"
          icon={library}
          title={words.noSources}
          message={words.noSourcesDetail}
          primaryAction={{
            label: words.add,
            icon: addFilled,
            focusId: 'sources:add-first',
            onPressed: openAdd,
          }}
        />
      )}
      {!sources && error !== undefined && (
        <ErrorStatePanel
          density="section"
          title={words.sources}
          icon={library}
          error={error}
          retryKey="sources:retry"
          onRetry={() => providers.invalidate(sourcesNotifierProvider)}
        />
      )}
      <SectionCard>
        {hasSources && (
          <ActionRow label="sources:add" icon={add} title={words.add} hasDivider onTap={openAdd} />
        )}
        <SettingsRow
          label="sources:guides"
          leading={<IconBadge icon={guide} size={36} />}
          title={words.guides}
          subtitle={words.guidesDetail}
          hasChevron
          onTap={() => void router.push('/settings/guide')}
        />
      </SectionCard>
    </SettingsSubpageScaffold>
  );
}
