import { formatLocaleNumber } from '@app/lib/i18n';

const ONE_DECIMAL = { minimumFractionDigits: 1, maximumFractionDigits: 1 };

/** Formats the level of an index, which has no unit. */
export const formatLevel = (level: number): string => formatLocaleNumber(level, ONE_DECIMAL);
