/**
 * The columns of `collection_items` that the card-data service needs to price a copy, under the names that it has for
 * them.
 */
export const COPY_COLUMNS = `item_id::float8 as "itemId", variant as printing, condition,
  custom_value as "customValue", custom_value_currency as "customValueCurrency",
  value_modifier_percent as "modifierPercent",
  case when grading_company is not null then
    json_build_object('company', grading_company, 'name', grade_name, 'number', grade_number) end as grade`;
