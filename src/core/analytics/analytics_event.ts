/** Something worth counting: what it is about, what happened, and at most one detail and one number. */
export class AnalyticsEvent {
  constructor(
    readonly category: string,
    readonly action: string,
    readonly name?: string,
    readonly value?: number,
  ) {}

  toString(): string {
    const { category, action, name = null, value = null } = this;
    return `AnalyticsEvent(category: ${category}, action: ${action}, name: ${name}, value: ${value})`;
  }
}
