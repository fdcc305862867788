/*
 * Lists the rows that lead to other screens, the store page and the legal texts, and ends with two
 * rows that appear only under a condition. Those two decide for themselves whether to show, one
 * from the catalogue's requirements and one from a query about the signed-in user's import. Each
 * brings its own divider along, so a hidden row leaves no stray line at the end of the card.
 */
import { useNavigation } from '@react-navigation/core';
import { useState } from 'react';
import { widgetHost } from '@platform/widgetHost';
import { NavDivider, NavRow, SectionCard, SectionHeader } from '@app/components/settings';
import { displayName } from '@app/config/appInfo';
import { isCatalogUpdateRequired } from '@app/lib/catalog/dataManifest';
import { CATEGORY_IDS } from '@app/lib/catalog/regions';
import { useTranslation } from '@app/lib/i18n';
import { useReloadableQuery } from '@app/lib/query';
import { openStorePage } from '@app/services/appVersion';
import { fetchV3ImportDetails } from '@app/services/migrateLegacyData';
import { useAppState } from '@app/store/useAppState';

export function MoreSection() {
  // The widgets entry is followed by its divider inside the same condition. Without a widget host,
  // the scanner and contact rows are therefore parted by exactly one line.
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <section>
      <SectionHeader label={t('screens:settings.moreHeader')} />
      <SectionCard flush>
        <NavRow
          icon="camera-iris"
          label={t('screens:settings.cardScanner')}
          onPress={() => navigation.navigate('SettingsScanner')}
        />
        <NavDivider />
        {widgetHost.isThere && (
          <>
            <NavRow
              icon="widgets-outline"
              label={t('screens:settings.widgets')}
              onPress={() => navigation.navigate('Widgets')}
            />
            <NavDivider />
          </>
        )}
        <NavRow
          icon="email-outline"
          label={t('screens:settings.contact')}
          onPress={() => navigation.navigate('Contact')}
        />
        <NavDivider />
        <NavRow
          icon="star-outline"
          label={t('components.settingsMenu.rateApp', { appName: displayName })}
          onPress={openStorePage}
        />
        <NavDivider />
        <NavRow
          icon="file-document-outline"
          label={t('navigation.headers.termsOfService')}
          onPress={() => navigation.navigate('Terms of Service')}
        />
        <NavDivider />
        <NavRow
          icon="shield-account-outline"
          label={t('navigation.headers.privacyPolicy')}
          onPress={() => navigation.navigate('Privacy Policy')}
        />
        <V3ImportSettingsRow onPress={() => navigation.navigate('V3ImportSummary')} />
        <CatalogUpdateRow onPressUpdate={openStorePage} />
      </SectionCard>
    </section>
  );
}

/** Shown when the newest cards require a newer version of the app. */
function CatalogUpdateRow({ onPressUpdate }: { onPressUpdate: () => void }) {
  const { t } = useTranslation();
  // Worked out once when the row mounts, and true as soon as a single category requires an update.
  // A requirement that arises later shows with the next mount.
  const [isRequired] = useState(() => CATEGORY_IDS.some(isCatalogUpdateRequired));
  if (!isRequired) return null;
  return (
    <>
      <NavDivider />
      <NavRow
        icon="update"
        label={t('screens:settings.catalogUpdateRequired')}
        color="var(--primary-text)"
        testID="settings-catalog-update-required"
        onPress={onPressUpdate}
      />
    </>
  );
}

/** There when the import of an older account has left something out. */
function V3ImportSettingsRow({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  // Both values are dependencies of the query below, so a change of user or a finished migration
  // asks anew.
  const uid = useAppState(({ loginReducer }) => loginReducer.uid);
  const isMigrated = useAppState(({ tempReducer }) => tempReducer.v3Import.migrated);
  // The order of the conditions matters: without a uid or a finished migration the chain stops at
  // false and nothing is fetched, which is also what allows the uid! in the call. An import with
  // no details gives length 0 and so false, one with two details gives true.
  const { data: hasDetails } = useReloadableQuery(
    async () => Boolean(uid) && isMigrated && (await fetchV3ImportDetails(uid!)).length > 0,
    false,
    [uid, isMigrated],
    // Without an answer it is asked for again with the next visit.
    { maxAge: 0, onError: () => {} },
  );
  // Covers a negative answer as well as none at all: the row stays away while the query is open
  // and after it has failed.
  if (!hasDetails) return null;
  return (
    <>
      <NavDivider />
      <NavRow
        icon="database-import-outline"
        label={t('components.v3Import.settingsRow')}
        testID="settings-v3-import-details"
        onPress={onPress}
      />
    </>
  );
}
