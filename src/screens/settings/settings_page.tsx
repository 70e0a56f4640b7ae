/*
 * Shows the list of settings sections and, on a wide desktop, the page of the chosen section
 * beside it. The width and the surface decide between two modes: in one column a press pushes the
 * route of the section, in two it changes local state and pageOf fills the right side. The same
 * choice decides which element scrolls and is handed to ScrollOffsetMemory. What the rows say
 * comes from settingsSections for icon and title and from useSectionValues for the subtitle.
 */
import { type ReactNode, useState } from 'react';
import { useHasBackend } from '../../core/backend/use_has_backend.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { BrandBackdrop } from '../../orvy_design/backdrop/brand_backdrop.tsx';
import { ScrollOffsetMemory } from '../../orvy_design/layout/scroll_offset_memory.tsx';
import { EmbeddedPageScope } from '../../orvy_design/pages/embedded_page.ts';
import { IconBadge } from '../../orvy_design/rows/icon_badge.tsx';
import { SectionCard } from '../../orvy_design/rows/section_card.tsx';
import { SettingsRow } from '../../orvy_design/rows/settings_row.tsx';
import { DesktopScrollWrapper } from '../../orvy_design/shells/desktop/desktop_scroll_wrapper.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { useIsWideScreen } from '../../platform/screen/use_is_wide_screen.ts';
import { useSectionValues } from './section_value.ts';
import styles from './settings_page.module.css';
import { SettingsSection, settingsSections } from './settings_sections.ts';

/** From here on a desktop has room for a page beside the list. */
const TWO_COLUMNS_FROM_PX = 980;
/**
 * A section that cannot work without signing in to the backend belongs in this set; otherwise it
 * is still listed when there is none.
 */
const NEED_ACCOUNT: ReadonlySet<SettingsSection> = new Set(['account', 'simkl']);

export interface SettingsPageProps {
  /**
   * The caller supplies the pages, so the list does not import them. It is called in the two
   * column mode alone.
   */
  readonly pageOf: (section: SettingsSection) => ReactNode;
}

/** Everything that can be set, by section. */
export function SettingsPage({ pageOf }: SettingsPageProps) {
  const { shell } = useTexts();
  const router = useRouter();
  const sections = useShownSections();
  // Until something is chosen the first shown section counts as chosen: account with a backend,
  // sources without one. The default is worked out on each render and not stored, so it follows
  // the list if that changes before the first press.
  const [chosen = sections[0]!, setChosen] = useState<SettingsSection>();
  const surface = useProvider(appSurfaceProvider);
  // Both conditions must hold: a desktop at 1200 px gets two columns, a desktop at 800 px or a TV
  // at 1200 px gets one.
  const hasTwoColumns = useIsWideScreen(TWO_COLUMNS_FROM_PX) && surface === 'desktop';
  const open = (section: SettingsSection) => void router.push(settingsSections[section].path);
  // The scroller ref goes to nav in two columns and to main in one, and must sit on the element
  // that really scrolls, or the wrong offset is remembered. The key on the right side mounts a new
  // page for each section, so state within one page does not leak into the next. EmbeddedPageScope
  // tells that page that it is shown inside another.
  return (
    <BrandBackdrop>
      <DesktopScrollWrapper>
        <ScrollOffsetMemory memoryKey="tab:settings">
          {(scroller) => (
            <main
              ref={hasTwoColumns ? undefined : scroller}
              className={styles.page}
              aria-label={shell.settings}
              data-surface={surface}
              data-two-columns={hasTwoColumns}
            >
              <nav
                ref={hasTwoColumns ? scroller : undefined}
                className={styles.sections}
                aria-label={shell.settings}
              >
                <h1>{shell.settings}</h1>
                <SectionList
                  sections={sections}
                  chosen={hasTwoColumns ? chosen : undefined}
                  onChosen={hasTwoColumns ? setChosen : open}
                />
              </nav>
              {hasTwoColumns && (
                <div key={chosen} className={styles.chosen}>
                  <EmbeddedPageScope value>{pageOf(chosen)}</EmbeddedPageScope>
                </div>
              )}
            </main>
          )}
        </ScrollOffsetMemory>
      </DesktopScrollWrapper>
    </BrandBackdrop>
  );
}

/** Without a server for accounts, those that need one are left out. */
function useShownSections(): readonly SettingsSection[] {
  // The order of the enumeration is kept in both cases; filtering just drops account and simkl.
  const hasBackend = useHasBackend();
  const { values } = SettingsSection;
  return hasBackend ? values : values.filter((section) => !NEED_ACCOUNT.has(section));
}

interface SectionListProps {
  readonly sections: readonly SettingsSection[];
  /** The one whose page lies beside the list. */
  readonly chosen: SettingsSection | undefined;
  /**
   * Gets either the state setter or the function that pushes a route; the list does not know
   * which.
   */
  readonly onChosen: (section: SettingsSection) => void;
}

function SectionList({ sections, chosen, onChosen }: SectionListProps) {
  const texts = useTexts();
  const values = useSectionValues();
  // An undefined chosen means one column, where rows lead away and so carry chevrons and dividers.
  // In two columns some section is always chosen, so both disappear from every row and the
  // highlight marks the place instead. The index test keeps the last row free of a divider.
  return (
    <SectionCard>
      {sections.map((section, index) => {
        const { icon, title } = settingsSections[section];
        return (
          <div key={section} className={styles.section} data-chosen={section === chosen}>
            <SettingsRow
              label={`settings:${section}`}
              title={title(texts)}
              subtitle={values[section]}
              leading={<IconBadge icon={icon} size={36} isAccent={section === chosen} />}
              hasChevron={!chosen}
              hasDivider={!chosen && index < sections.length - 1}
              onTap={() => onChosen(section)}
            />
          </div>
        );
      })}
    </SectionCard>
  );
}
