/** Edits the user's public profile: the name, the favourite Pokémon and the showcase. */
import { useId, useMemo, type ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { keyboard } from '@platform/keyboard';
import { useUsernameForm, USERNAME_MAX } from '@app/components/profile/useUsernameForm';
import { FavoriteChip } from '@app/components/social/FavoriteChip';
import { Button } from '@app/components/ui/Button';
import { CachedImage } from '@app/components/ui/CachedImage';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import { useItems } from '@app/lib/catalog/hooks';
import { imageUrl } from '@app/lib/catalog/images';
import { useTranslation } from '@app/lib/i18n';
import { useOwnSocial } from '@app/lib/social/ownSocial';
import { SHOWCASE_MAX, useHeldShowcase } from '@app/lib/social/showcase';
import type { ShowcaseItem } from '@app/services/social';
import styles from './edit.module.css';
import { EditProfileHeader } from './EditProfileHeader';

/**
 * Each section reads its own data, so nothing is passed down from here. Only the username is
 * edited in place and needs saving; the other two sections show the present choice and lead to
 * screens of their own. Dragging the page closes the keyboard that the username field opened.
 */
export default function EditProfile() {
  const { t } = useTranslation();
  return (
    <>
      <EditProfileHeader title={t('screens:ownProfile.editProfile')} />
      <HeaderShadowScrollView contentClassName={styles.content} onDragStart={keyboard.dismiss}>
        <Username />
        <Favorite />
        <Showcase />
      </HeaderShadowScrollView>
    </>
  );
}

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <CustomText as="h2" className={styles.title}>
      {title}
    </CustomText>
    {children}
  </section>
);

function Username() {
  const { t } = useTranslation();
  // The hook holds the typed name, its error and the saving state; this component only connects
  // them to the field and the button.
  const { value, setValue, errorMessage, isChanged, saving, submit } = useUsernameForm();
  // Ties the caption with the rules to the field through `aria-describedby`, so that a screen
  // reader can read them with it. `useId` keeps the id unique on the page.
  const rulesId = useId();
  // Shared by the button and the field's submit key. The keyboard closes only when `submit`
  // reports success; after a refusal it stays open so that the name can be corrected.
  const save = async () => {
    if (await submit()) keyboard.dismiss();
  };
  return (
    <Section title={t('screens:ownProfile.username')}>
      <div className={styles.username}>
        <TextField
          label={t('screens:ownProfile.username')}
          className={styles.usernameField}
          value={value}
          onChangeText={setValue}
          maxLength={USERNAME_MAX}
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="done"
          error={errorMessage}
          aria-describedby={rulesId}
          onSubmit={() => void save()}
        />
        <Button mode="contained" disabled={!isChanged} loading={saving} onPress={() => void save()}>
          {t('buttons.save')}
        </Button>
      </div>
      <CustomText as="p" variant="caption" id={rulesId} className={styles.subtle}>
        {t('components.usernameChangeModal.alphanumericAllowed')}
      </CustomText>
    </Section>
  );
}

function Favorite() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Turns a missing profile into null as well, so one comparison covers both cases. The test below
  // is against null and not for truthiness, so a number is never mistaken for no choice.
  const favorite = useOwnSocial()?.favoritePokemon ?? null;
  return (
    <Section title={t('screens:ownProfile.favoritePokemon')}>
      <div className={styles.favorite}>
        <span className={styles.favoriteValue}>
          {favorite === null ? (
            <CustomText numberOfLines={1} className={styles.subtle}>
              {t('screens:ownProfile.noFavoriteYet')}
            </CustomText>
          ) : (
            <FavoriteChip pokemonId={favorite} />
          )}
        </span>
        <Button compact onPress={() => navigation.navigate('EditFavoritePokemon')}>
          {t(favorite === null ? 'screens:ownProfile.choose' : 'screens:ownProfile.change')}
        </Button>
      </div>
    </Section>
  );
}

/**
 * One shared array for the case without a profile. Writing `?? []` in the component would make a
 * new array on each render, which looks like a change to hooks that compare by identity.
 */
const NONE: readonly ShowcaseItem[] = [];

/**
 * A preview with a fixed number of slots. It is filled from the cards that `useHeldShowcase` gives
 * back, not straight from the stored showcase. Every slot, filled or empty, opens the same editing
 * screen, and its position isn't passed along.
 */
function Showcase() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { held } = useHeldShowcase(useOwnSocial()?.showcase ?? NONE);
  // The list of ids is memoised so that it stays the same array for as long as `held` does.
  const { rows: items } = useItems(useMemo(() => held.map(({ itemId }) => itemId), [held]));
  return (
    <Section title={t('screens:profile.showcase')}>
      <CustomText as="p" className={styles.subtle}>
        {t('screens:ownProfile.showcaseHint', { max: SHOWCASE_MAX })}
      </CustomText>
      <div className={styles.slots}>
        {Array.from({ length: SHOWCASE_MAX }, (_, place) => {
          // Undefined past the end of `held`, which makes the slot an empty one. With two held
          // cards, places 0 and 1 are filled and the others show a plus sign.
          const card = held[place];
          // The map is keyed by strings, hence the conversion. The item can be missing although
          // the card is there, for instance while it loads; the slot then counts as filled but has
          // no picture.
          const item = card && items.get(String(card.itemId));
          const picture = imageUrl(item, 'thumb');
          // Until the item's name is known, the slot is called by its number, counted from 1:
          // place 0 is read out as 1. Empty slots don't use this label.
          const filledLabel = item?.name ?? t('screens:ownProfile.showcaseSlot', { n: place + 1 });
          // React leaves out an attribute whose value is undefined, so `data-empty` is present on
          // empty slots only and a style can test for its mere presence.
          return (
            <Pressable
              key={place}
              accessibilityLabel={card ? filledLabel : t('screens:ownProfile.showcaseAdd')}
              className={styles.slot}
              data-empty={card ? undefined : ''}
              onPress={() => navigation.navigate('EditShowcase')}
            >
              {card ? (
                picture && <CachedImage uri={picture} fit="cover" />
              ) : (
                <MaterialDesignIcons name="plus" />
              )}
            </Pressable>
          );
        })}
      </div>
    </Section>
  );
}
