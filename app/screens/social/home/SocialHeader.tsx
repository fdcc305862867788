/*
 * Draws the flat header with the social tab's title; callers may pass buttons for its end, or
 * nothing.
 */
import type { ReactNode } from 'react';
import { AppbarHeader, HeaderTitleBlock } from '@app/components/ui/Header';
import { useTranslation } from '@app/lib/i18n';

export function SocialHeader({ end }: { end?: ReactNode }) {
  const { t } = useTranslation();
  return (
    <AppbarHeader flat end={end}>
      <HeaderTitleBlock title={t('navigation.tabs.social')} />
    </AppbarHeader>
  );
}
