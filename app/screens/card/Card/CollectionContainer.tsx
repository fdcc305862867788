/*
 * Shows the user's copies of a card, or a prompt to sign in. `Collection` reads the rows once and
 * passes them down: to `Totals` for the count, to the steppers for editing, and grouped by list to
 * the lists tab. The tabs appear only when at least one list holds the card. The worth is not
 * computed from those rows but looked up by card id.
 */
import { memo, useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { useIsLoggedIn } from '@app/components/cards/useIsLoggedIn';
import { AnimatedNumber } from '@app/components/ui/AnimatedNumber';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { InfoContainer } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { ToggleButtonGroup } from '@app/components/ui/Segments';
import { CustomText } from '@app/components/ui/Text';
import { getCollectedValue } from '@app/lib/prices/cardValues';
import { useItem, useVariantTypesVersion } from '@app/lib/catalog/hooks';
import { useFxVersion } from '@app/lib/currency';
import { formatLocaleNumber, getDecimalSeparator, useTranslation } from '@app/lib/i18n';
import { useCardRows } from '@app/lib/userData/hooks';
import { groupRowsByList } from '@app/lib/userData/plainCopies';
import type { CollectionRow } from '@app/lib/userData/records';
import { useAppState } from '@app/store/useAppState';
import styles from './Collection.module.css';
import { CollectionLists } from './CollectionLists';
import { CollectionSteppers } from './CollectionSteppers';

type Tab = 'add' | 'lists';

/** The user's copies of the card: how many, worth what, in which lists. */
export const CollectionContainer = memo(function CollectionContainer({ cardId }: { cardId: string }) {
  // Two components rather than one with a condition, so the hooks that read the user's rows run
  // only when signed in.
  return useIsLoggedIn() ? <Collection cardId={cardId} /> : <SignInPrompt />;
});

function SignInPrompt() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <InfoContainer title={t('components.collectionContainer.title')}>
      <Pressable className={styles.signIn} onPress={() => navigation.navigate('AuthStack')}>
        <MaterialDesignIcons name="account-lock-outline" size={40} />
        <CustomText>{t('components.collectionContainer.loginPrompt')}</CustomText>
      </Pressable>
    </InfoContainer>
  );
}

function Collection({ cardId }: { cardId: string }) {
  const { t } = useTranslation();
  const { item } = useItem(cardId);
  const rows = useCardRows(cardId);
  const groups = groupRowsByList(rows);
  // The result is dropped; the call is there so that the component renders again when the variant
  // types change.
  useVariantTypesVersion();

  // The tab group's `onChange` ignores an empty choice, so one tab stays selected.
  const [chosen, setTab] = useState<Tab>('add');
  // When the last copy goes while the lists are open, the tabs vanish and the user would be stuck
  // on an empty list. React allows setting a component's own state while it renders and renders
  // again at once; the test on `chosen` stops that from looping.
  if (groups.length === 0 && chosen !== 'add') setTab('add');
  return (
    <InfoContainer
      title={t('components.collectionContainer.title')}
      titleRight={<Totals cardId={cardId} rows={rows} />}
    >
      <div className={styles.tabs}>
        {groups.length === 0 ? (
          <CustomText className={styles.none}>
            {t('components.collectionContainer.noneInCollection')}
          </CustomText>
        ) : (
          <ToggleButtonGroup<Tab>
            accessibilityLabel={t('components.collectionContainer.title')}
            options={[
              { value: 'add', label: t('components.collectionContainer.addToList') },
              {
                value: 'lists',
                label: t('components.collectionContainer.inLists', { count: groups.length }),
              },
            ]}
            value={chosen}
            onChange={(tab) => tab && setTab(tab)}
            equalWidth
            fullWidth
          />
        )}
      </div>
      {chosen === 'add' ? (
        <CollectionSteppers cardId={cardId} item={item} rows={rows} />
      ) : (
        <CollectionLists groups={groups} item={item} onEdit={() => setTab('add')} />
      )}
    </InfoContainer>
  );
}

function Totals({ cardId, rows }: { cardId: string; rows: readonly CollectionRow[] }) {
  const { t } = useTranslation();
  const currency = useAppState(({ loginReducer }) => loginReducer.currency);
  // Worth depends on exchange rates, and `getCollectedValue` is a plain call, so this hook is what
  // brings a new render when they change.
  useFxVersion();
  // Counts copies, not rows: quantities of 2 and 1 give 3, shown as "×3". No rows give 0.
  const count = rows.reduce((sum, { quantity }) => sum + quantity, 0);
  const worth = getCollectedValue(cardId);
  // An empty or zero worth counts as no value, so a bare symbol or "$0" is not shown; "12.50" in
  // dollars becomes "$12.50".
  const value = worth === '' || worth === '0' ? '' : currency.symbol + worth;
  if (count === 0 && !value) return null;

  const n = formatLocaleNumber(count);
  // Picks the sentence read aloud in place of the separate parts. A count of 0 here implies a
  // value, as the return above has dealt with having neither; otherwise the value decides between
  // both and the count alone.
  const spoken = count === 0 ? 'totalValueA11y' : value ? 'totalA11y' : 'totalCountA11y';
  // Both numbers get this separator. Their reset keys differ: the value's includes the currency
  // code, so it also changes when the user switches currency.
  const decimalSeparator = getDecimalSeparator();
  return (
    <div
      role="img"
      aria-label={t(`components.collectionContainer.${spoken}`, { n, value })}
      className={styles.totals}
    >
      <CustomText>{t('components.collectionContainer.total')}</CustomText>
      {count > 0 && (
        <AnimatedNumber inline value={`×${n}`} decimalSeparator={decimalSeparator} resetKey={cardId} />
      )}
      {count > 0 && value && <span>·</span>}
      {value && (
        <AnimatedNumber
          inline
          value={value}
          decimalSeparator={decimalSeparator}
          resetKey={`${cardId}:${currency.code}`}
        />
      )}
    </div>
  );
}
