/*
 * Puts together the scrolling content of a title's page on a TV: the header, then the episodes,
 * the cast and similar titles. Scroll offsets go straight to the function from ArtScrollScope,
 * which moves the picture behind the page. Where no frame provides that scope, its default ignores
 * them.
 */
import { useContext } from 'react';
import type { TmdbCastMember } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../../orvy_design/artwork/network_artwork.tsx';
import { CastAvatarFallback } from '../../../orvy_design/cards/cast_avatar_fallback.tsx';
import { CastMemberCard } from '../../../orvy_design/cards/cast_member_card.tsx';
import { TitledCardRail } from '../../../orvy_design/cards/titled_card_rail.tsx';
import { DetailsScrollView } from '../../../orvy_design/layout/details_scroll_view.tsx';
import type { DetailsViewProps } from '../details_view.tsx';
import { ArtScrollScope } from './art_scroll_scope.ts';
import { TvDetailsHeader } from './tv_details_header.tsx';
import { TvSimilarTitles } from './tv_similar_titles.tsx';

const CAST_ROW_HEIGHT = 215;

/**
 * An empty cast puts false in the list, so that no heading stands over an empty rail; the similar
 * titles see to that themselves. The sections form an array, hence the keys.
 */
export function TvDetailsView({ model, episodes }: DetailsViewProps) {
  const reportScroll = useContext(ArtScrollScope);
  const { cast } = model.details;
  return (
    <DetailsScrollView
      header={<TvDetailsHeader model={model} />}
      onScroll={reportScroll}
      sections={[
        episodes,
        cast.length > 0 && <TvCastRail key="cast" cast={cast} />,
        <TvSimilarTitles key="similar" model={model} />,
      ]}
    />
  );
}

/**
 * The index is the key because a name can occur twice in a cast, say for one actor in two roles. A
 * photo that fails to load gives way to the fallback made from the name.
 */
function TvCastRail({ cast }: { cast: readonly TmdbCastMember[] }) {
  const { details } = useTexts();
  return (
    <TitledCardRail
      title={details.cast}
      rowHeight={CAST_ROW_HEIGHT}
      cards={cast.map(({ name, character, profileUrl }, index) => (
        <CastMemberCard
          key={index}
          name={name}
          role={character}
          photo={
            profileUrl && (
              <NetworkArtwork
                url={profileUrl}
                fadeInMs={120}
                errorView={<CastAvatarFallback name={name} />}
              />
            )
          }
        />
      ))}
    />
  );
}
