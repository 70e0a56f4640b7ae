/*
 * Explains in a panel why there is nothing to play and offers the step that helps. One panel is
 * for people without a source; the other takes the active sources, has noStreamReasonOf name the
 * reason, and picks tone, text and action by it. Actions either retry or hand a settings location
 * to onLeave, so the panels don't navigate themselves. Their buttons share the focus settings in
 * ACTION.
 */
import addIcon from '@material-symbols/svg-400/rounded/add.svg';
import refreshIcon from '@material-symbols/svg-400/rounded/refresh-fill.svg';
import searchOffIcon from '@material-symbols/svg-400/rounded/search_off-fill.svg';
import syncIcon from '@material-symbols/svg-400/rounded/sync-fill.svg';
import sourceIcon from '@material-symbols/svg-400/rounded/video_library-fill.svg';
import warningIcon from '@material-symbols/svg-400/rounded/warning-fill.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { isUnusable, noStreamReasonOf } from './no_stream_reason.ts';

/** Nothing else there could have the focus. */
const ACTION = { autofocus: true, autofocusPriority: 100, focusRegion: 'tv-page' } as const;

interface NoSourcePanelProps {
  readonly focusId: string;
  /**
   * Left out, the button belongs to "tv-page"; an overlay has to name its own region. It is spread
   * in only when set, because a plain undefined would overwrite that default.
   */
  readonly focusRegion?: string;
  /** Leads to another page. */
  readonly onLeave: (location: string) => void;
}

/** For who has no source to play from. */
export function NoSourcePanel({ focusId, focusRegion, onLeave }: NoSourcePanelProps) {
  const { candidates: texts } = useTexts();
  return (
    <OrvyStatePanel
      tone="invite"
      density="section"
      icon={sourceIcon}
      title={texts.noSource}
      message={texts.configureSource}
      primaryAction={{
        ...ACTION,
        ...(focusRegion && { focusRegion }),
        focusId,
        icon: addIcon,
        label: texts.addSource,
        onPressed: () => onLeave('/settings/sources/add'),
      }}
    />
  );
}

interface NoStreamPanelProps {
  readonly onRetry: () => void;
  readonly onLeave: (location: string) => void;
}

/** Says why no source has the title, and what can be done about it. */
export function NoStreamPanel({ onRetry, onLeave }: NoStreamPanelProps) {
  const { candidates: texts, common } = useTexts();
  // Sources that are switched off are left out, so they neither explain the missing stream nor
  // count as unhealthy.
  const active = useProvider(sourcesNotifierProvider, ({ value = [] }) =>
    value.filter(({ isActive }) => isActive),
  );
  const reason = noStreamReasonOf(active);
  // An index that is still being built may bring the title later, so trying again is the useful
  // action here.
  if (reason === 'sourceIndexing') {
    return (
      <OrvyStatePanel
        tone="warning"
        density="section"
        icon={syncIcon}
        title={texts.indexing}
        message={texts.indexingMessage}
        primaryAction={{
          ...ACTION,
          focusId: 'discovery:retry-indexing',
          icon: refreshIcon,
          label: common.retry,
          onPressed: onRetry,
        }}
      />
    );
  }
  if (reason === 'sourceUnhealthy') {
    const unusable = active.filter(isUnusable);
    // Set when exactly one source is unusable. Then the message names it and the button leads to
    // its own page; with three, the message gives the number and the button leads to the list.
    const [only] = unusable.length === 1 ? unusable : [];
    return (
      <OrvyStatePanel
        tone="error"
        density="section"
        icon={warningIcon}
        title={texts.unhealthy}
        message={only ? texts.oneUnhealthy(only.name) : texts.allUnhealthy(unusable.length)}
        primaryAction={{
          ...ACTION,
          focusId: 'discovery:check-source',
          label: texts.checkSource,
          // The id is escaped because it becomes one part of the path: "a/b" turns into "a%2Fb"
          // instead of adding a level.
          onPressed: () =>
            onLeave(`/settings/sources${only ? `/${encodeURIComponent(only.id)}` : ''}`),
        }}
      />
    );
  }
  // The remaining reasons have no action, as neither a retry nor the settings are offered for
  // them. The playlist hint appears for "noMatchM3uOnly" alone.
  return (
    <OrvyStatePanel
      tone="neutral"
      density="section"
      icon={searchOffIcon}
      title={texts.noStream}
      message={texts.noMatch}
      hint={reason === 'noMatchM3uOnly' ? texts.playlistHint : undefined}
    />
  );
}
