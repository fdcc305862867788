import { AppLogo } from '@app/components/ui/AppLogo';
import { CustomText } from '@app/components/ui/Text';
import { displayName } from '@app/config/appInfo';
import styles from './HeaderBrand.module.css';

/** The logo with the app's name, which is the title of its first screen. */
export const HeaderBrand = () => (
  <h1 className={styles.brand} tabIndex={-1}>
    <AppLogo size={26} />
    <CustomText numberOfLines={1} minimumFontScale={0.7}>
      {displayName}
    </CustomText>
  </h1>
);
