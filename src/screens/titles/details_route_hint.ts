/** What a card knows of a title already, so that its page shows something at once. */
export class DetailsRouteHint {
  constructor(
    /** Names the picture that flies over from the card. */
    readonly heroTag: string | undefined,
    readonly posterUrl: string | undefined,
    readonly artUrl: string | undefined,
  ) {}

  /** None for anything else that travelled with a navigation. */
  static of(extra: unknown): DetailsRouteHint | undefined {
    return extra instanceof DetailsRouteHint ? extra : undefined;
  }
}
