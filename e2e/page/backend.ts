// The app's calls of its services.
export { SUPABASE_URL } from '@app/config/backend';
export { invokeFunction } from '@app/lib/functions';
export { fetchPortfolioHistory } from '@app/lib/portfolioHistory';
export { supabase } from '@app/lib/supabase';
export * as listImages from '@app/services/listImages';
export { loadStravoExchangeRates } from '@app/services/stravoExchangeRates';
export * as userData from '@app/services/userData';
