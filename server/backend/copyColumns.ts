/** What the card-data service wants to know of a copy, from the columns of `collection_items`. */
export const COPY_COLUMNS = `item_id::float8 as "itemId", variant as printing, condition,
  custom_value as "customValue", custom_value_currency as "customValueCurrency",
  value_modifier_percent as "modifierPercent",
  case when grading_company is not null then
    json_build_object('company', grading_company, 'name', grade_name, 'number', grade_number) end as grade`;
