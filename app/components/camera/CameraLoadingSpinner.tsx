/*
 * Shows a large spinner in the place that the stylesheet gives it.
 */
import { Spinner } from '@app/components/ui/Spinner';
import styles from './CameraLoadingSpinner.module.css';

export const CameraLoadingSpinner = () => (
  <div className={styles.place}>
    <Spinner size={48} />
  </div>
);
