import '@fontsource-variable/inter/wght.css';
import '@fontsource-variable/schibsted-grotesk/wght.css';
import { useLayoutEffect, type ReactNode } from 'react';
import { TvLayoutContext } from '../../tv_focus/tv_layout.ts';
import { buildAppTheme } from './app_theme.ts';
import './base.css';

const themes = { tv: buildAppTheme(true), other: buildAppTheme(false) };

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
  return <TvLayoutContext value={theme.isTvLayout}>{props.children}</TvLayoutContext>;
}
