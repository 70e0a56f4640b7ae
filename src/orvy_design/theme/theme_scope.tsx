import '@fontsource-variable/inter/wght.css';
import '@fontsource-variable/schibsted-grotesk/wght.css';
import { createContext, useContext, useLayoutEffect, type ReactNode } from 'react';
import { buildAppTheme, type AppTheme } from './app_theme.ts';
import './base.css';

const themes = { tv: buildAppTheme(true), other: buildAppTheme(false) };

const ThemeContext = createContext<AppTheme>(themes.other);

/** Gives everything below it, and the document behind it, the look of the surface. */
export function ThemeScope(props: { isTvLayout: boolean; children: ReactNode }) {
  const theme = props.isTvLayout ? themes.tv : themes.other;
  // On the root element, so that layers and portals outside this tree look the same.
  useLayoutEffect(() => {
    const root = document.documentElement;
    for (const [name, value] of Object.entries(theme.variables))
      root.style.setProperty(name, value);
    root.dataset.layout = theme.isTvLayout ? 'tv' : 'other';
  }, [theme]);
  return <ThemeContext value={theme}>{props.children}</ThemeContext>;
}

export function useIsTvLayout(): boolean {
  return useContext(ThemeContext).isTvLayout;
}
