/*
 * Holds one source's group order and visibility in memory, ahead of what is stored. Each choice
 * builds new values, starts the save and hands both to change(), which shows the values at once
 * and then waits. If the save fails, tellFailure gets the error and takeBack undoes that change
 * alone. Listeners hear of both steps through show().
 */
import {
  setLiveGroupOrderProvider,
  setLiveGroupsVisibilityProvider,
  setLiveGroupVisibilityProvider,
} from '../../../live/groups/live_group_preferences.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import type { LiveGroup } from '../../../sources/offer/live_channel.ts';
import { type SourceId, sourceIdOf } from '../../../sources/records/source_id.ts';
import type { LiveGroupsSourceEntry } from './live_groups_source_entry.ts';

type Choices = Pick<LiveGroupsSourceEntry, 'groups' | 'visibility'>;

/** What people make of a source's groups: seen at once, and kept. What can't be kept is told, and taken back. */
export class GroupChoices {
  private readonly sourceId: SourceId;
  private choices: Choices;
  private readonly listeners = new Set<() => void>();

  constructor(
    private readonly providers: Reader,
    entry: LiveGroupsSourceEntry,
    private readonly tellFailure: (error: unknown) => void,
  ) {
    this.sourceId = sourceIdOf(entry.sourceId);
    this.choices = entry;
  }

  /** In the user's order. */
  get groups(): readonly LiveGroup[] {
    return this.choices.groups;
  }

  get visibleCount(): number {
    return this.groups.filter((group) => this.isVisible(group)).length;
  }

  isVisible({ key }: LiveGroup): boolean {
    // A group without an entry is visible; only an explicit false hides it.
    return this.choices.visibility.get(key) !== false;
  }

  setVisible({ key: groupKey }: LiveGroup, visible: boolean): Promise<void> {
    // A copy, because change() keeps the old choices for taking back and they must not alter.
    const visibility = new Map(this.choices.visibility).set(groupKey, visible);
    const change = { sourceId: this.sourceId, groupKey, visible };
    return this.change({ visibility }, this.providers.read(setLiveGroupVisibilityProvider)(change));
  }

  /** Whatever is searched for. */
  setAllVisible(visible: boolean): Promise<void> {
    const visibility = new Map(this.groups.map(({ key }) => [key, visible]));
    const change = { sourceId: this.sourceId, visibility };
    return this.change(
      { visibility },
      this.providers.read(setLiveGroupsVisibilityProvider)(change),
    );
  }

  reorder(groups: readonly LiveGroup[]): Promise<void> {
    const change = { sourceId: this.sourceId, groupKeys: groups.map(({ key }) => key) };
    return this.change({ groups }, this.providers.read(setLiveGroupOrderProvider)(change));
  }

  /**
   * An arrow function in a field, so it can be handed over without its object and stays the same
   * one between draws.
   */
  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  show(changes: Partial<Choices>): void {
    // The part that isn't given keeps its reference, so a change of visibility leaves groups the
    // same array.
    this.choices = { ...this.choices, ...changes };
    for (const listener of this.listeners) listener();
  }

  private async change(changes: Partial<Choices>, saving: Promise<void>): Promise<void> {
    const before = this.choices;
    this.show(changes);
    try {
      await saving;
    } catch (error) {
      this.tellFailure(error);
      this.takeBack(changes, before);
    }
  }

  /** What was chosen since stays. */
  private takeBack({ groups, visibility = new Map() }: Partial<Choices>, before: Choices): void {
    const present = new Map(this.choices.visibility);
    for (const [key, visible] of visibility) {
      // Goes back only where the value is still the one this change set. If Music and then News
      // are hidden and the save for Music fails, Music returns to true, while News isn't in that
      // change's map and stays false.
      if (present.get(key) === visible) present.set(key, before.visibility.get(key) ?? true);
    }
    // The order goes back only if the array is still the very one that failed; a later reorder has
    // put another in its place.
    this.show({
      visibility: present,
      groups: groups === this.groups ? before.groups : this.groups,
    });
  }
}
