/*
 * Shows the streams for a title as a page of rows that a remote can walk through. FoundStreams
 * ranks them, and the rows are drawn in the order of their ids but placed by rank through style,
 * so that results arriving later don't disturb the focused element. Until a key is pressed, the
 * focus follows the best stream. A choice stores the other streams for the player, closes the page
 * and then calls the caller's onSelect.
 */
import playIcon from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import bestIcon from '@material-symbols/svg-400/rounded/star-fill.svg';
import sourceIcon from '@material-symbols/svg-400/rounded/video_library.svg';
import { type KeyboardEvent, useEffect, useState } from 'react';
import { candidateNames, sizeText } from '../../../catalog/candidates/candidate_facts.ts';
import { isSure } from '../../../catalog/candidates/match_rank.ts';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useGrowingCount } from '../../../orvy_design/cards/use_growing_count.ts';
import { Icon } from '../../../orvy_design/icons/icon.tsx';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { useAfterNextFrame } from '../../../platform/frames/use_after_next_frame.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import type { AsyncProvider } from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { ElementFocusNode } from '../../../tv_focus/elements/element_focus_node.ts';
import { TvFocusable } from '../../../tv_focus/tv_focusable.tsx';
import styles from '../tv/tv_choice_page.module.css';
import { showTvChoicePage } from '../tv/tv_choice_page.tsx';
import { rememberOtherCandidates } from './choose_candidate.ts';
import { FoundStreams } from './found_streams.tsx';

const CORNER_RADIUS = 14;

export interface TvSourcesRequest {
  readonly candidates: AsyncProvider<TitleStreamCandidates>;
  readonly chosen: AsyncProvider<ChosenStream>;
  readonly title: string;
  readonly metaLine: string;
  readonly artUrl: string | undefined;
  /** What to do there. */
  readonly hint: string;
  readonly onSelect: (candidate: StreamCandidate) => Promise<void>;
}

/** Lets people choose a stream with a remote. Whatever is opened from here would lie beneath it: it closes first. */
export async function showTvWhereToWatch(router: Router, request: TvSourcesRequest): Promise<void> {
  const { title, metaLine, artUrl, candidates, chosen, onSelect, hint } = request;
  await showTvChoicePage(router, (close) => ({
    title,
    subtitle: metaLine,
    artUrl,
    hint,
    children: (
      <TvAvailableSourcesList
        candidates={candidates}
        chosen={chosen}
        onSelect={(candidate) => {
          close();
          // Not awaited, as the page is already closing and has no use for the outcome.
          void onSelect(candidate);
        }}
        onLeave={(location) => {
          close();
          void router.push(location);
        }}
      />
    ),
  }));
}

interface TvAvailableSourcesListProps extends Pick<TvSourcesRequest, 'candidates' | 'chosen'> {
  readonly onSelect: (candidate: StreamCandidate) => void;
  readonly onLeave: (location: string) => void;
}

function TvAvailableSourcesList(props: TvAvailableSourcesListProps) {
  const { candidates, chosen, onSelect, onLeave } = props;
  const { candidates: texts } = useTexts();
  const providers = useProviders();
  return (
    <>
      <h3 className={styles.heading}>{texts.availableSources}</h3>
      <FoundStreams
        candidates={candidates}
        chosen={chosen}
        focusArea="tv-picker"
        loadingView={<BrandLoader size="md" />}
        onLeave={onLeave}
      >
        {({ candidates: ranked }) => (
          <TvSourceRows
            candidates={ranked}
            onSelect={(candidate) => {
              // Must come before onSelect, which closes the page. There is no source filter here
              // and copies aren't dropped, so the player gets its others from the whole ranked
              // list.
              rememberOtherCandidates(providers, ranked, candidate);
              onSelect(candidate);
            }}
          />
        )}
      </FoundStreams>
    </>
  );
}

interface TvSourceRowsProps {
  readonly candidates: readonly StreamCandidate[];
  readonly onSelect: (candidate: StreamCandidate) => void;
}

/** An element that is moved loses the focus: better streams that come later change places by style alone. */
function TvSourceRows({ candidates, onSelect }: TvSourceRowsProps) {
  // Who has done nothing yet is led to the best one.
  const [isTouched, setIsTouched] = useState(false);
  // Listens in the capture phase, so a key counts even if a row handles it and stops it there.
  // Repeats are left out: a key still held down from opening the page is no sign that someone has
  // begun to move around here.
  const touch = ({ repeat }: KeyboardEvent) => {
    if (!repeat) setIsTouched(true);
  };
  const { count, end } = useGrowingCount(candidates.length, 'vertical');
  // One set for the life of the list, filled while rendering. Ids are only added, and adding one
  // twice changes nothing, so rendering again does no harm.
  const [drawn] = useState(() => new Set<string>());
  // Once drawn, a row stays drawn as long as its stream is there. With a count of 40, a row in
  // place 39 that falls to place 45 would otherwise vanish, and the focus with it.
  for (const { id } of candidates.slice(0, count)) drawn.add(id);
  // Each stream takes its rank along before the sort by id. When c alone becomes a, b, c, the
  // element of c stays where it is and only its order goes from 0 to 2. The ids must be unique, as
  // they are also the keys.
  const byId = candidates
    .map((candidate, order) => ({ candidate, order }))
    // One that better streams have moved far down may have the focus.
    .filter(({ candidate }) => drawn.has(candidate.id))
    .toSorted((a, b) => (a.candidate.id < b.candidate.id ? -1 : 1));
  // The end marker is placed by style like the rows: with count as its order it comes after the
  // ranks 0 to count - 1, wherever those stand in the document.
  return (
    <div className={styles.list} onKeyDownCapture={touch}>
      {byId.map(({ candidate, order }) => (
        <div key={`tv_source_${candidate.id}`} style={{ order }}>
          <TvSourceRow
            candidate={candidate}
            isBest={order === 0}
            autofocus={order === 0 && !isTouched}
            onTap={() => onSelect(candidate)}
          />
        </div>
      ))}
      {count < candidates.length && <div ref={end} style={{ order: count }} />}
    </div>
  );
}

interface TvSourceRowProps {
  readonly candidate: StreamCandidate;
  readonly isBest: boolean;
  readonly autofocus: boolean;
  readonly onTap: () => void;
}

function TvSourceRow({ candidate, isBest, autofocus, onTap }: TvSourceRowProps) {
  // Made once per row and kept across renders, so that the effect below and the focusable element
  // share the same node.
  const [node] = useState(() => new ElementFocusNode());
  const later = useAfterNextFrame();
  // Runs when the row becomes the best one while nobody has pressed a key, and waits for the next
  // frame before it takes the focus. Whatever later returns serves as the cleanup when the row
  // loses that role or goes away.
  useEffect(() => (autofocus ? later(() => node.focus()) : undefined), [autofocus, later, node]);

  const { candidates: texts } = useTexts();
  const { sizeBytes, confidence } = candidate;
  const { title, subtitle } = candidateNames(candidate);
  const size = sizeText(sizeBytes);
  // A whole percentage, capped at 100: 0.89 becomes 89, and 1.2 would become 100. Only an
  // undefined confidence gives no text, while 0 still does.
  const certainty =
    confidence === undefined ? undefined : texts.match(Math.min(Math.round(confidence * 100), 100));
  // The first row gets the star only if its match is sure. It takes the focus and is the entry
  // point either way.
  const isRecommended = isBest && isSure(candidate);
  // An uncertain match leads with the warning and leaves out the percentage. Parts that are
  // missing are filtered out before joining, so no stray dot is shown.
  const meta = isSure(candidate) ? [subtitle, certainty] : [texts.uncertainMatch, subtitle];
  // Entry point and priority follow the rank, because the order of the elements, being that of the
  // ids, would lead the remote to the wrong row.
  return (
    <TvFocusable
      region="tv-page"
      label={`tv-source:${candidate.id}`}
      borderRadius={CORNER_RADIUS}
      isEntryPoint={isBest}
      priority={isBest ? 100 : 0}
      focusNode={node}
      onSelect={onTap}
    >
      <div className={styles.row} data-highlighted={isRecommended}>
        <Icon image={isRecommended ? bestIcon : sourceIcon} size={26} className={styles.rowIcon} />
        <div className={styles.rowTexts}>
          <div className={styles.rowHead}>
            <p className={styles.rowTitle}>{title}</p>
            {size && <span className={styles.rowSize}>{size}</span>}
          </div>
          <p className={styles.rowMeta}>{meta.filter(Boolean).join(' • ')}</p>
        </div>
        <Icon image={playIcon} />
      </div>
    </TvFocusable>
  );
}
