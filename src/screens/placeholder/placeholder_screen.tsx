/*
 * Makes placeholder components that show the title of a page and let one move about the app.
 * Placeholder draws the title and, if it lies on a page of the navigator, WaysOn below it. That
 * adds the current location, a way back, the links listed for the name and a field for an address.
 * Links and addresses both go through goOrPushLocation, whereas back pops the router.
 */
import { type ComponentType, useState } from 'react';
import { useBilingual } from '../../core/texts/use_bilingual.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { BrandBackdrop } from '../../orvy_design/backdrop/brand_backdrop.tsx';
import { InputField } from '../../orvy_design/controls/input_field.tsx';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import { usePage, useRouter, useRouterState } from '../../platform/navigator/use_page.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { PageButton } from '../page_button.tsx';
import { placeholderLinks, type PlaceholderName, placeholderNames } from './placeholder_names.ts';
import styles from './placeholder_screen.module.css';

/** Stands for a screen that is still to come: it says its name and leads on. */
export function placeholderScreen<Props extends object = object>(
  name: PlaceholderName,
): ComponentType<Props> {
  // Takes no notice of its props; Props only lets the result fit where a page with such props is
  // expected. Each call makes a new component type, so call it outside of rendering, or React
  // would mount the screen anew every time.
  const Screen = () => <Placeholder name={name} />;
  // Without it, React's developer tools would show each of these as Screen.
  Screen.displayName = name;
  return Screen;
}

function Placeholder({ name }: { name: PlaceholderName }) {
  const read = useBilingual();
  // A gate lies on no page and leads nowhere.
  const isOnPage = usePage() !== undefined;
  return (
    <BrandBackdrop>
      <main className={styles.page} data-screen={name}>
        <h1>{read(placeholderNames[name])}</h1>
        {isOnPage && <WaysOn name={name} />}
      </main>
    </BrandBackdrop>
  );
}

/**
 * Mounted only on a page, so its router hooks don't run for a gate.
 */
function WaysOn({ name }: { name: PlaceholderName }) {
  const router = useRouter();
  const { location } = useRouterState();
  const { common } = useTexts();
  const read = useBilingual();
  // A name without an entry simply has no links. The first place for the focus goes to the back
  // pill if the router can pop, otherwise to the first link: on HomeScreen with nothing to pop,
  // that is its own link, which is also marked as current.
  const links = placeholderLinks[name] ?? [];
  return (
    <>
      <p>{location}</p>
      <nav>
        {router.canPop() && <Pill text={common.back} isFirst onSelect={() => void router.pop()} />}
        {links.map(([target, linked], index) => (
          <Pill
            key={target}
            text={read(placeholderNames[linked])}
            isFirst={index === 0 && !router.canPop()}
            isCurrent={linked === name}
            onSelect={() => goOrPushLocation(router, target)}
          />
        ))}
      </nav>
      <AddressField />
    </>
  );
}

interface PillProps {
  readonly text: string;
  readonly isFirst?: boolean;
  readonly isCurrent?: boolean;
  readonly onSelect: () => void;
}

/**
 * The focus id comes from the text, so the pills on one page need different texts.
 */
function Pill({ text, isFirst = false, isCurrent = false, onSelect }: PillProps) {
  return (
    <PageButton shape="pill" focusId={`placeholder:${text}`} isFirst={isFirst} onSelect={onSelect}>
      <span className={styles.pill} aria-current={isCurrent ? 'page' : undefined}>
        {text}
      </span>
    </PageButton>
  );
}

/** Leads to any page by its address; a remote has no keys for it. */
function AddressField() {
  const router = useRouter();
  const read = useBilingual();
  const [address, setAddress] = useState('');
  // The hook in this condition runs on each render, and no other follows it, so returning early
  // keeps their order intact.
  if (useIsTvLayout()) return null;
  return (
    <form
      className={styles.address}
      onSubmit={(event) => {
        // Otherwise the browser would submit the form itself and load the page anew.
        event.preventDefault();
        goOrPushLocation(router, address);
      }}
    >
      <InputField
        label={read(['Address of a page', 'Adresse d’une page'])}
        value={address}
        onChange={({ target }) => setAddress(target.value)}
      />
    </form>
  );
}
