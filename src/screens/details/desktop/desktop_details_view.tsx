/*
 * Puts a loaded title's header on top and up to three sections below it: episodes, cast and
 * similar titles. Sections with nothing to show are left out, and the others appear one after
 * another by their place in the list. The model comes ready-made; only the similar titles are
 * looked up here.
 */
import type { TmdbCastMember } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { TitledPosterCard } from '../../../orvy_design/cards/titled_poster_card.tsx';
import { StaggeredListReveal } from '../../../orvy_design/motion/staggered_list_reveal.tsx';
import { PagedRail } from '../../../orvy_design/rails/paged_rail.tsx';
import { useDesktopSideInset } from '../../../orvy_design/shells/desktop/use_desktop_side_inset.ts';
import { DesktopPosterRail } from '../../titles/desktop_poster_rail.tsx';
import type { DetailsViewProps } from '../details_view.tsx';
import { useSimilarTitles } from '../use_similar_titles.ts';
import styles from './desktop_details.module.css';
import { DesktopTitleHeader } from './desktop_title_header.tsx';
import { DetailsHeaderPane } from './details_header_pane.tsx';

/** The header's parts come first. */
const FIRST_SECTION_INDEX = 6;

export function DesktopDetailsView({ model, episodes }: DetailsViewProps) {
  const { cast } = model.details;
  const { details: texts } = useTexts();
  const inset = useDesktopSideInset();
  // Called on every render, even if the list turns out empty and its rail is dropped.
  const titles = useSimilarTitles(model);
  // A section left out keeps its place as a false entry. Similar titles thus have index 2, and
  // reveal index 6 + 2 = 8, with or without a cast; filtering the list first would shift their key
  // and mount them again when another section comes or goes.
  const sections = [
    episodes,
    cast.length > 0 && <DesktopCastRail cast={cast} />,
    titles.length > 0 && (
      <DesktopPosterRail title={texts.similarTitles} items={titles} inset={inset} />
    ),
  ];
  return (
    <>
      <DesktopTitleHeader>
        <DetailsHeaderPane model={model} />
      </DesktopTitleHeader>
      <div className={styles.sections}>
        {sections.map(
          (section, index) =>
            section && (
              <StaggeredListReveal key={index} index={FIRST_SECTION_INDEX + index}>
                {section}
              </StaggeredListReveal>
            ),
        )}
      </div>
    </>
  );
}

function DesktopCastRail({ cast }: { cast: readonly TmdbCastMember[] }) {
  const { details } = useTexts();
  // The same inset that the poster rail gets, so both rails start at one edge.
  const inset = useDesktopSideInset();
  // Cards are keyed by position, so a name may occur twice in the cast.
  return (
    <PagedRail
      title={details.cast}
      height={202}
      gap={20}
      inset={inset}
      backLabel={details.previous}
      forwardLabel={details.next}
      cards={cast.map(({ name, character, profileUrl }, index) => (
        <TitledPosterCard key={index} name={name} role={character} photoUrl={profileUrl} />
      ))}
    />
  );
}
