/*
 * Holds a sale form with the errors last found in it, and checks the form when isValid is called
 * rather than on each change.
 */
import { useState } from 'react';
import { localToday } from '@app/utils/calendarDates';
import { hasSaleErrors, NO_SALE_ERRORS, saleFormErrors, type SaleErrors, type SaleForm } from './saleForm';

/** A sale's form and what is wrong with it. */
export function useSaleForm(begin: (today: string) => SaleForm, { purchase }: { purchase: boolean }) {
  // Read once at mount, so the start date and later comparisons use the same day even when the
  // form stays open past midnight.
  const [today] = useState(localToday);
  const [form, setForm] = useState(() => begin(today));
  const [errors, setErrors] = useState<SaleErrors>(NO_SALE_ERRORS);
  return {
    form,
    errors,
    today,
    // Merges into the latest state, so two patches in one event both take effect.
    change: (patch: Partial<SaleForm>) => setForm((last) => ({ ...last, ...patch })),
    setError: (found: Partial<SaleErrors>) => setErrors((last) => ({ ...last, ...found })),
    /** Says what is wrong where something is. */
    isValid() {
      const found = saleFormErrors(form, { purchase });
      setErrors(found);
      // Decided from the fresh result, since the errors state changes only with the next render.
      return !hasSaleErrors(found);
    },
  };
}

export type SaleFormState = ReturnType<typeof useSaleForm>;
