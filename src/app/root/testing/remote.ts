import type { Page } from 'playwright-core';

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

  /** From a page to one of the places in the rail beside it. */
  async goToRail(place: string): Promise<void> {
    while ((await this.placeInRail()) === undefined) await this.page.keyboard.press('ArrowLeft');
    const places = await this.page
      .locator('[data-focus-id^="rail:"]')
      .evaluateAll((elements) => elements.map((element) => element.getAttribute('data-focus-id')));
    const target = places.indexOf(`rail:${place}`);
    let index = places.indexOf((await this.placeInRail()) ?? '');
    while (index !== target) {
      const key = index < target ? 'ArrowDown' : 'ArrowUp';
      index += Math.sign(target - index);
      await this.press(key, places[index] ?? '');
    }
  }

  /** Leaves a player, which wants to be told twice and says so. */
  async leavePlayer(hint = 'Press Back again to exit'): Promise<void> {
    // Back would only hide them.
    await this.page.getByTestId('player:layer:tv-controls').waitFor({ state: 'detached' });
    await this.page.keyboard.press('Escape');
    await this.page.getByText(hint).waitFor();
    await this.page.keyboard.press('Escape');
  }

  private placeInRail(): Promise<string | undefined> {
    return this.page.evaluate(() => {
      const id = document.activeElement?.closest('[data-focus-id]')?.getAttribute('data-focus-id');
      return id?.startsWith('rail:') ? id : undefined;
    });
  }
}
