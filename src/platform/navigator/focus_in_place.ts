let isInPlace = false;

/** For a focus to which no key has led, like one that is given back: nothing scrolls to it. */
export function focusInPlace(giveFocus: () => void): void {
  isInPlace = true;
  giveFocus();
  isInPlace = false;
}

/** Asked by those who scroll to what gets the focus, while it does. */
export function isFocusedInPlace(): boolean {
  return isInPlace;
}
