/** Chooses the cards that the user's profile shows, and their order. Nothing is saved before "Done". */
import { useState } from 'react';
import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import { useOwnSocial } from '@app/lib/social/ownSocial';
import { saveShowcase, SHOWCASE_MAX, useHeldShowcase } from '@app/lib/social/showcase';
import { useUserDataReady } from '@app/lib/userData/joinHooks';
import type { ShowcaseItem } from '@app/services/social';
import styles from './edit.module.css';
import { EditProfileHeader } from './EditProfileHeader';
import { ShowcasePicker } from './ShowcasePicker';

/**
 * Shared, so that renders without a showcase all pass the same array to the hooks.
 */
const NONE: readonly ShowcaseItem[] = [];

/**
 * Holds the draft and passes it to the picker, which answers each change with a whole new array.
 * Going back without "Done" drops the draft with this component's state.
 */
export default function EditShowcase() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const own = useOwnSocial();
  // Until both the user's data and the profile are there, the draft is empty, changes are ignored
  // and "Done" is disabled. Otherwise an empty draft could replace the stored showcase.
  const isReady = useUserDataReady() && own !== null;
  const { held } = useHeldShowcase(own?.showcase ?? NONE);
  // Until the user begins to edit, the draft follows changes from other devices.
  const [edited, setEdited] = useState<readonly ShowcaseItem[]>();
  // `??` matters here: a draft from which every card was removed is an empty array, still counts
  // as edited and doesn't fall back to `held`.
  const draft = edited ?? (isReady ? held : NONE);
  const { held: chosen } = useHeldShowcase(draft);
  return (
    <>
      <EditProfileHeader
        title={t('screens:profile.showcase')}
        right={
          <>
            <CustomText tabular className={styles.count}>
              {t('screens:ownProfile.showcaseCount', { count: draft.length, max: SHOWCASE_MAX })}
            </CustomText>
            <Button
              compact
              mode="contained"
              disabled={!isReady}
              onPress={() => {
                // Saves the draft as `useHeldShowcase` returns it, not the raw draft. It isn't
                // awaited, so the screen closes at once.
                void saveShowcase(chosen);
                navigation.goBack();
              }}
            >
              {t('buttons.done')}
            </Button>
          </>
        }
      />
      <ShowcasePicker draft={draft} onChange={(draft) => isReady && setEdited(draft)} />
    </>
  );
}
