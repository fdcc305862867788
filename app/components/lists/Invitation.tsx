import type { ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { Button } from '@app/components/ui/Button';
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { CustomText } from '@app/components/ui/Text';
import { useTranslation } from '@app/lib/i18n';
import styles from './Invitation.module.css';

interface Props {
  text: string;
  /** The button that does what the text says. */
  children: ReactNode;
}

/** Where there is nothing yet: what to do next, and the way there. */
export const Invitation = ({ text, children }: Props) => (
  <div className={styles.invitation}>
    <MaterialDesignIcons name="cards-outline" size={48} />
    <CustomText as="p" role="status">
      {text}
    </CustomText>
    {children}
  </div>
);

/** Leads to the sets, where every card can be added from. */
export function BrowseInvitation({ text }: { text: string }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  return (
    <Invitation text={text}>
      <Button mode="contained" onPress={() => navigation.navigate('SetsTab')}>
        {t('components.invitation.browse')}
      </Button>
    </Invitation>
  );
}
