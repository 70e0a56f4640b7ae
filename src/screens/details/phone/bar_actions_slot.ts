import { createContext } from 'react';

/** Where the bar of a phone's page has room for what can be done with the title. */
export const BarActionsSlot = createContext<HTMLElement | null>(null);
