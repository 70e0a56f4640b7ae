import type { Page } from 'playwright-core';

const MOST_PRESSES = 50;

/** A remote control in patient hands: they look where the focus is before they press again. */
export class Remote {
  constructor(private readonly page: Page) {}

  /** Ends when the focus is on the element with this focus id. */
  async isOn(focusId: string): Promise<void> {
    await this.page.locator(`[data-focus-id="${focusId}"]:focus-within`).waitFor();
  }

  /** Ends when the key has led to this element. */
  async press(key: string, focusId: string): Promise<void> {
    await this.page.keyboard.press(key);
    await this.isOn(focusId);
  }

  /** Presses the key as often as it takes to get to this element. */
  pressUntil(key: string, focusId: string): Promise<void> {
    return this.lead(key, (place) => place === focusId);
  }

  /** From a page to one of the places in the rail beside it. */
  async goToRail(place: string): Promise<void> {
    await this.lead('ArrowLeft', (focusId) => focusId.startsWith('rail:'));
    const places = await this.page
      .locator('[data-focus-id^="rail:"]')
      .evaluateAll((elements) => elements.map((element) => element.getAttribute('data-focus-id')));
    const start = places.indexOf(await this.place());
    const isBelow = places.indexOf(`rail:${place}`) > start;
    await this.pressUntil(isBelow ? 'ArrowDown' : 'ArrowUp', `rail:${place}`);
  }

  /** Plays the title whose page is open, once a source has it. */
  async playTitle(): Promise<void> {
    const button = this.page.locator('[data-focus-id="detail:play"]:focus');
    await button.locator('[data-enabled="true"]').waitFor();
    await this.page.keyboard.press('Enter');
  }

  /** Leaves a player, which wants to be told twice and says so. */
  async leavePlayer(hint = 'Press Back again to exit'): Promise<void> {
    // Back would only hide them.
    await this.page.getByTestId('player:layer:tv-controls').waitFor({ state: 'detached' });
    await this.page.keyboard.press('Escape');
    await this.page.getByText(hint).waitFor();
    await this.page.keyboard.press('Escape');
  }

  private async lead(key: string, isThere: (place: string) => boolean): Promise<void> {
    for (let presses = 0; !isThere(await this.place()); presses++) {
      if (presses === MOST_PRESSES) throw new Error(`${key} only leads to ${await this.place()}`);
      await this.page.keyboard.press(key);
    }
  }

  /** The focus id of the element that has the focus, or will have it: a new page has none at first. */
  private place(): Promise<string> {
    return this.page.locator(':focus').evaluate((element) => {
      const place = element.closest('[data-focus-id]');
      return place?.getAttribute('data-focus-id') ?? '';
    });
  }
}
