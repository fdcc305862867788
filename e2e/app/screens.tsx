/*
 * Two plain screens that `app.ts` puts in place of some of the app's own. Tapping a row of the
 * list pushes `Card` with the row's number as a string, and the detail screen prints the
 * parameters it received in its title, as in `Opened {"cardId":"7"}`. One list component serves
 * several tabs and tells them apart by the name of its route, under which it also counts its
 * renders in `drawn`.
 */
import { useLayoutEffect, useState } from 'react';
import { useNavigation, useRoute, type NavigationProp, type ParamListBase } from '@react-navigation/core';
import { AppbarHeader, BackAction, HeaderScrollShadow, HeaderTitleBlock } from '@app/components/ui/Header';
import { FlatList } from '@app/components/ui/scroll';
import { useAppState } from '@app/store/useAppState';
import { liveValue } from '@app/utils/liveValue';

type Navigation = NavigationProp<ParamListBase> & { push(name: string, params: object): void };

const ROWS = Array.from({ length: 1000 }, (_, index) => index + 1);

/** How often each screen has rendered. All of them render when one setting changes, unless they are hidden. */
export const drawn: Record<string, number> = {};

/** A simple first screen for a tab: a long list whose rows open the detail screen. */
export function LongList() {
  const { push } = useNavigation<Navigation>();
  const { name } = useRoute();
  // Created once by the initializer, so the header's shadow and the list share the same value
  // through all renders.
  const [scrollY] = useState(() => liveValue(0));
  const [refreshes, setRefreshes] = useState(0);
  // The value itself isn't used. Reading it subscribes the screen, so that a change of this
  // setting renders it again.
  useAppState(({ themeReducer }) => themeReducer.aboutExpanded);
  // Without a list of dependencies the effect runs after every render that is committed. `void`
  // keeps the number from being returned, since React expects nothing or a cleanup function.
  useLayoutEffect(() => void (drawn[name] = (drawn[name] ?? 0) + 1));
  return (
    <>
      <AppbarHeader>
        <HeaderTitleBlock title={name} subtitle={refreshes > 0 && `refreshed ${refreshes}`} />
      </AppbarHeader>
      <HeaderScrollShadow scrollY={scrollY} />
      <FlatList
        data={ROWS}
        keyExtractor={String}
        scrollY={scrollY}
        onRefresh={() => setRefreshes((count) => count + 1)}
        header={<input aria-label={`Note in ${name}`} style={{ margin: 16 }} />}
        renderItem={(row) => (
          <button
            type="button"
            style={{ display: 'block', width: '100%', height: 64, textAlign: 'start', paddingInline: 16 }}
            onClick={() => push('Card', { cardId: String(row) })}
          >
            Card {row} of {name}
          </button>
        )}
      />
    </>
  );
}

/** The screen to which rows and links lead. */
export function Detail() {
  const { params } = useRoute();
  const { goBack } = useNavigation();
  return (
    <>
      <AppbarHeader start={<BackAction />}>
        <HeaderTitleBlock title={`Opened ${JSON.stringify(params)}`} />
      </AppbarHeader>
      <input aria-label="Thoughts" style={{ margin: 16 }} />
      <button type="button" onClick={goBack}>
        Enough
      </button>
    </>
  );
}
