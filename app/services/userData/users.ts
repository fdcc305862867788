import { ask, type Client } from './request';

/** Stores in the account that the user never wants to be asked for a review again. */
export async function setReviewOptedOut(client: Client, userId: string): Promise<void> {
  await ask(client.from('users').update({ review_opted_out: true }).eq('id', userId));
}
