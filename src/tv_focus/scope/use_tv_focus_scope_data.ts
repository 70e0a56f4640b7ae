/*
 * Hands the focus data of a scope down through React context; outside of a provider, readers get
 * the empty `noTvFocus`.
 */
import { createContext, useContext } from 'react';
import type { TvFocusScopeData } from '../regions/tv_focus_scope_data.ts';

export const noTvFocus: TvFocusScopeData = {};

export const TvFocusScopeContext = createContext(noTvFocus);

export function useTvFocusScopeData(): TvFocusScopeData {
  return useContext(TvFocusScopeContext);
}
