/*
 * Gives the profile's editing screens one flat bar with a back button, a title and, if wanted, a
 * control at the end.
 */
import type { ReactNode } from 'react';
import { AppbarHeader, BackAction, HeaderTitleBlock } from '@app/components/ui/Header';
import styles from './edit.module.css';

interface Props {
  title: string;
  /** A control at the end of the bar. */
  right?: ReactNode;
}

export const EditProfileHeader = ({ title, right }: Props) => (
  <AppbarHeader flat className={styles.bar} start={<BackAction />} end={right}>
    <HeaderTitleBlock title={title} />
  </AppbarHeader>
);
