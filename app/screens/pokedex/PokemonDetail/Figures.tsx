import { CustomText } from '@app/components/ui/Text';

interface Props {
  /** Pairs of a label and a value. */
  figures: readonly (readonly string[])[];
  className?: string;
}

/** Labelled values, which screen readers announce as a list. */
export const Figures = ({ figures, className }: Props) => (
  <dl className={className}>
    {figures.map(([label, value]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>
          <CustomText>{value}</CustomText>
        </dd>
      </div>
    ))}
  </dl>
);
