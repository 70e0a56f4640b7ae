/*
 * Turns the router's stacks into nested React trees. A StackView follows one Stage and draws a
 * PageView for each staged page; a shell's page draws another StackView inside itself, so the
 * nesting follows the entries. PageView hands the page down through context, sets who can be
 * reached and painted, and takes the focus once its page is on top.
 */
import { memo, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import type { ReactNode } from 'react';
import type { Entry } from './entries.ts';
import { LayerView } from './layer_view.tsx';
import styles from './navigator_view.module.css';
import { OUT_OF_REACH } from './out_of_reach.ts';
import type { TransitionProps } from './page.ts';
import type { ShellRoute } from './route.ts';
import type { Router } from './router.ts';
import { Stage } from './stage.ts';
import type { StagedPage } from './stage.ts';
import { PageContext, useRouterState } from './use_page.ts';

interface NavigatorViewProps {
  readonly router: Router;
}

/** Shows a router's pages, all of them mounted. */
export function NavigatorView({ router }: NavigatorViewProps) {
  // Another router is another app: nothing of the old one's pages may stay.
  return <StackView key={router.id} router={router} shellKey={undefined} />;
}

function StackView({ router, shellKey }: NavigatorViewProps & { shellKey: string | undefined }) {
  // Made once per mount: a later router or shell key would not reach it. That is why NavigatorView
  // remounts everything for another router.
  const [stage] = useState(() => new Stage(router, shellKey));
  // The stage must return the same array until something changes, or React would take every read
  // for a change and render again.
  const pages = useSyncExternalStore(stage.subscribe, () => stage.pages);
  return (
    <div className={styles.navigator}>
      {pages.map((staged) => (
        <PageView key={staged.page.id} {...staged} />
      ))}
    </div>
  );
}

/**
 * The staged fields arrive as separate props, so a page renders again only when one of them
 * differs, not whenever the stack does.
 */
const PageView = memo(function PageView(props: StagedPage) {
  const { page, entry, isTop, isMarked, isPainted } = props;
  // Runs after inert has been updated in the DOM, since an inert element cannot take the focus,
  // and before the browser paints.
  useLayoutEffect(() => {
    if (isTop) page.takeFocus();
  }, [page, isTop]);

  const Transition = page.kind.transition ?? NoTransition;
  const content = (
    <Transition animation={page.animation} covering={page.covering}>
      {contentOf(entry, page.router)}
    </Transition>
  );
  return (
    <PageContext value={page}>
      <div
        ref={page.attach}
        className={styles.page}
        tabIndex={-1}
        inert={!isTop && !isMarked}
        {...{ [OUT_OF_REACH]: isMarked ? '' : undefined }}
        data-covered={isPainted ? undefined : ''}
      >
        {entry.type === 'layer' ? (
          <LayerView page={page} layer={entry.layer}>
            {content}
          </LayerView>
        ) : (
          content
        )}
      </div>
    </PageContext>
  );
});

/**
 * A shell recurses: its key selects the inner stack that the new StackView shows.
 */
function contentOf(entry: Entry, router: Router): ReactNode {
  if (entry.type === 'page') return entry.page.content;
  if (entry.type === 'layer') return entry.layer.content;
  return (
    <ShellContent shell={entry.route.shell}>
      <StackView router={router} shellKey={entry.key} />
    </ShellContent>
  );
}

/**
 * A component of its own, so that the hook runs below the shell's PageContext. The shell is called
 * as a plain function: used as a component type, a new function would remount all pages inside.
 */
function ShellContent({ shell, children }: { shell: ShellRoute['shell']; children: ReactNode }) {
  return shell(useRouterState(), children);
}

function NoTransition({ children }: TransitionProps) {
  return children;
}
