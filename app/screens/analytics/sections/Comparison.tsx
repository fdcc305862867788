import { analyticsStyles } from '@app/components/analytics/sections';
import { CustomText } from '@app/components/ui/Text';
import { formatLocaleNumber } from '@app/lib/i18n';

const ONE_DIGIT = { minimumFractionDigits: 1, maximumFractionDigits: 1 };

interface Props {
  /** By how many percentage points the user's cards did better; less than 0 where they did worse. */
  points: number;
  textOf: (key: 'ahead' | 'behind' | 'level' | 'note', options: { pp: string }) => string;
  testID?: string;
}

/** Whether the user's cards did better or worse than others. */
export function Comparison({ points, textOf, testID }: Props) {
  const options = { pp: formatLocaleNumber(Math.abs(points), ONE_DIGIT) };
  return (
    <div>
      <CustomText as="p" className={analyticsStyles.lineStrong} data-testid={testID}>
        {textOf(points === 0 ? 'level' : points > 0 ? 'ahead' : 'behind', options)}
      </CustomText>
      <CustomText as="p" className={analyticsStyles.note}>
        {textOf('note', options)}
      </CustomText>
    </div>
  );
}
