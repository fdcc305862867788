/*
 * Lays out a notice that has only words, up to three lines of them, with an icon chosen by its
 * kind.
 */
import { MaterialDesignIcons } from '@app/components/ui/Icon';
import { Spinner } from '@app/components/ui/Spinner';
import { CustomText } from '@app/components/ui/Text';
import type { NoticeKind } from '@app/lib/notices';
import styles from './notices.module.css';

/**
 * `info` has no icon, and `background` spins because its task is still running.
 */
const ICONS = {
  info: null,
  success: <MaterialDesignIcons name="check-circle" size={20} color="var(--primary-text)" />,
  error: <MaterialDesignIcons name="alert-circle" size={20} color="var(--destructive)" />,
  background: <Spinner size={20} color="var(--primary)" />,
};

export const TextNoticeContent = ({ text, kind }: { text: string; kind: NoticeKind | 'background' }) => (
  <div className={styles.text}>
    {ICONS[kind]}
    <CustomText numberOfLines={3}>{text}</CustomText>
  </div>
);
