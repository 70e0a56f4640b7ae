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

  /** Presses the key as often as it takes to get to this element. */
  async pressUntil(key: string, focusId: string): Promise<void> {
    while ((await this.place()) !== focusId) await this.page.keyboard.press(key);
  }

  /** From a page to one of the places in the rail beside it. */
  async goToRail(place: string): Promise<void> {
    while (!(await this.place())?.startsWith('rail:')) await this.page.keyboard.press('ArrowLeft');
    const places = await this.page
      .locator('[data-focus-id^="rail:"]')
      .evaluateAll((elements) => elements.map((element) => element.getAttribute('data-focus-id')));
    const start = places.indexOf((await this.place()) ?? '');
    const isBelow = places.indexOf(`rail:${place}`) > start;
    await this.pressUntil(isBelow ? 'ArrowDown' : 'ArrowUp', `rail:${place}`);
  }

  /** Leaves a player, which wants to be told twice and says so. */
  async leavePlayer(hint = 'Press Back again to exit'): Promise<void> {
    // Back would only hide them.
    await this.page.getByTestId('player:layer:tv-controls').waitFor({ state: 'detached' });
    await this.page.keyboard.press('Escape');
    await this.page.getByText(hint).waitFor();
    await this.page.keyboard.press('Escape');
  }

  /** The focus id of the element that has the focus. */
  private place(): Promise<string | null | undefined> {
    return this.page.evaluate(() =>
      document.activeElement?.closest('[data-focus-id]')?.getAttribute('data-focus-id'),
    );
  }
}
