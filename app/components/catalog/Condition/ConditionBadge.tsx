/*
 * Shows a condition's short code, such as NM, in a tag, while screen readers get the translated
 * full name.
 */
import { Tag } from '@app/components/ui/Tag';
import { useTranslation } from '@app/lib/i18n';
import type { Condition } from '@app/lib/userData/fields';
import { conditionNameKey } from './conditionLabels';

export function ConditionBadge({ condition, testID }: { condition: Condition; testID?: string }) {
  const { t } = useTranslation();
  return (
    <Tag tone="primary" accessibilityLabel={t(conditionNameKey(condition))} testID={testID}>
      {condition}
    </Tag>
  );
}
