/** The conditions of ungraded copies: chosen, explained and shown. */
export { ConditionBadge } from './ConditionBadge';
export { ConditionChips } from './ConditionChips';
export { ConditionGuideModal } from './ConditionGuideModal';
export {
  conditionApplies,
  conditionHintParts,
  conditionKey,
  conditionNameKey,
  entryRowA11yLabel,
  shownCondition,
} from './conditionLabels';
