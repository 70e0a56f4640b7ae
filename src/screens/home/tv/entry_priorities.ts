/** Where the focus enters the home: what people most likely want of what is there. */
export const entryPriorities = { play: 90, continue: 30, favorites: 20, catalog: 10 } as const;
