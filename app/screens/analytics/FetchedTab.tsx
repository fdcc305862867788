/** The analyses' tabs, whose scripts come on their own. */
import { useDeferredValue, useEffect, type ReactElement, type ReactNode } from 'react';
import type { FetchedComponent } from '@app/utils/fetchedComponent';
import { useStableIds } from '@app/utils/useStableIds';
import { TabSkeleton } from './Page';
import { LoadFailed } from './sections/LoadFailed';

interface AfterFiguresProps {
  withChart?: boolean;
  /** The tab, with a key of its own. */
  children: ReactElement;
}

/**
 * Draws the tab after the figures above it, so that a tap on a chip is answered at once; what was there stays until then.
 * Another tab is itself the answer.
 */
export function AfterFigures({ withChart, children }: AfterFiguresProps) {
  const drawn = useDeferredValue(children, null);
  if (!drawn) return <TabSkeleton withChart={withChart} />;
  return drawn.key === children.key ? drawn : children;
}

/** Draws what may take long for a large collection after the rest of a tab, so that a tap on that is answered at once. */
export const Later = ({ children }: { children: ReactNode }) => useDeferredValue(true, false) && children;

type TabProps<Props> = Props & { tab: FetchedComponent<Props> };

/** A tab whose script may still have to come. Give each tab a key of its own. */
export function FetchedTab<Props extends object>({ tab, ...props }: TabProps<Props>) {
  const { Component, hasFailed, retry } = tab.useComponent();
  if (hasFailed) return <LoadFailed onRetry={retry} />;
  return Component ? <Component {...(props as unknown as Props)} /> : <TabSkeleton />;
}

/** Fetches the scripts of the other tabs once the first one is there, so that a tap shows them at once. */
export function usePreparedTabs<Tab extends string>(
  tabs: Readonly<Record<Tab, Pick<FetchedComponent<never>, 'prepare'>>>,
  offered: readonly Tab[],
  isLoaded: boolean,
) {
  const names = useStableIds(offered);
  useEffect(() => {
    if (isLoaded) for (const name of names) void tabs[name].prepare();
  }, [tabs, names, isLoaded]);
}
