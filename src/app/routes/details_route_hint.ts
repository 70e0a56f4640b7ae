interface HintValues {
  /** Names the picture that flies over from the card. */
  readonly heroTag?: string;
  readonly posterUrl?: string;
  readonly artUrl?: string;
}

/** What a card knows of a title already, so that its page shows something at once. */
export class DetailsRouteHint {
  readonly heroTag: string | undefined;
  readonly posterUrl: string | undefined;
  readonly artUrl: string | undefined;

  constructor({ heroTag, posterUrl, artUrl }: HintValues) {
    this.heroTag = heroTag;
    this.posterUrl = posterUrl;
    this.artUrl = artUrl;
  }

  /** None for anything else that travelled with a navigation. */
  static of(extra: unknown): DetailsRouteHint | undefined {
    return extra instanceof DetailsRouteHint ? extra : undefined;
  }
}
