/**
 * Fills a new server with some two hundred made-up collectors, who have lists, wishes, friends and news, so that
 * somebody who tries the app finds a living community. A fixed seed makes them the same everywhere; their dates count
 * back from today.
 */
import { setTimeout } from 'node:timers/promises';
import type { CardService, Collectible } from '../../catalog/index.ts';
import { Dice, sample } from '../../catalog/dice.ts';
import type { Database, Transaction } from '../database.ts';
import { portraitOf } from './portraits.ts';

const COLLECTORS = 200;
const DAY_MS = 86_400_000;

const FIRST =
  `amber ash birch brisk cedar clover cobalt coral copper crisp dusky ember fern flint frosty garnet gentle
  hazel indigo ivory jade juniper lucky lunar maple meadow mellow misty moss nimble opal pebble quiet river rustic sandy
  scarlet silver sleepy solar sunny thistle velvet willow windy`.split(/\s+/);
const LAST =
  `angler atlas badger binder bloom breeze brook collector comet cove dealer drifter explorer falcon finch
  fox garden harbor heron holo hunter keeper lantern lynx marmot meteor orchard otter owl pack ranger raven rookie
  sleeve sparrow summit tide trader trail vault voyager wren`.split(/\s+/);
const LIST_NAMES = [
  'Binder',
  'Trade box',
  'Favourites',
  'Graded',
  'Old ones',
  'From my sister',
  'Water types',
  'Vault',
];
/**
 * Repeated entries act as weights: four of seven are NM, two LP and one MP.
 */
const CONDITIONS = ['NM', 'NM', 'NM', 'NM', 'LP', 'LP', 'MP'];

interface Someone {
  id: string;
  /** A weight: the higher it is, the more followers they get. */
  fame: number;
  isPrivate: boolean;
}

/**
 * Adds each collector in a transaction of their own and links them in a last one. Does nothing
 * when there already is a made-up collector, so a restart doesn't add them twice.
 */
export async function makeUpCollectors(
  database: Database,
  cards: Pick<CardService, 'collectibles'>,
  isStopped: () => boolean,
): Promise<void> {
  const { rows } = await database.query('select from private.made_up_collectors limit 1');
  if (rows.length > 0) return;
  const sets = favouritesAmong(await cards.collectibles());
  if (sets.length === 0) return;
  // Choices are drawn from this sequence in a fixed order. An additional or moved draw therefore
  // changes what comes after it, the ids of later collectors included.
  const dice = new Dice(2026, 12);
  const people: Someone[] = [];
  for (let place = 0; place < COLLECTORS; place++) {
    // Checked between transactions, so that closing the server waits for one collector at most,
    // not for two hundred.
    if (isStopped()) return;
    // A draw of 0 gives a fame of 1 and a draw of 39 gives 1/40, so a few people attract far more
    // followers than the others.
    const person = { id: uuidFrom(dice), fame: 1 / (1 + dice.below(40)), isPrivate: dice.chance(0.08) };
    await database.transaction((transaction) => add(transaction, person, place, sets, dice.apart()));
    people.push(person);
    // Pauses, so that the server goes on answering requests meanwhile.
    await setTimeout(5);
  }
  // Follows are drawn from the whole list of people, so this has to wait until everybody has been
  // added.
  await database.transaction((transaction) => befriend(transaction, people, dice));
}

type Favourites = readonly { cards: readonly Collectible[]; appeal: number }[];

/** The sets that made-up collectors own cards of, each with a weight. `collectibles` begin with the newest set. */
function favouritesAmong(collectibles: readonly Collectible[]): Favourites {
  // A map keeps the order in which its keys were first set. As the newest set comes first, the
  // index of a set further down can serve as its age.
  const sets = new Map<number, Collectible[]>();
  for (const card of collectibles) sets.set(card.set, [...(sets.get(card.set) ?? []), card]);
  return [...sets.values()]
    .map((cards, age) => ({ cards, appeal: appealOf(cards, age) }))
    .filter(({ appeal }) => appeal > 0);
}

/** How many of the newest sets are collected. Of the older ones only a few popular ones are. */
const NEWEST = 14;

/**
 * The newest set weighs 1/6 and the fourteenth 1/19. An older one gets 0, which favouritesAmong
 * drops, unless its own dice choose it. These are seeded with the set's id, so the choice doesn't
 * depend on how many sets there are or on what was drawn before.
 */
function appealOf([card]: readonly Collectible[], age: number): number {
  const taste = new Dice(card!.set, 31);
  if (age < NEWEST) return 1 / (6 + age);
  return taste.chance(0.12) ? taste.between(0.02, 0.12) : 0;
}

/**
 * Weights of the cards within a set. Copies and wishes have different ones, so that collectors also want what others
 * own.
 */
const allureOf = (kind: 'copy' | 'wish') => (card: Collectible) =>
  0.4 + 1 / (0.08 + new Dice(card.id, kind === 'copy' ? 31 : 32).roll());

/**
 * Writes one collector within the caller's transaction, so nobody is left half finished. The order
 * matters: the profile is updated, not inserted, so its row has to exist once the account does,
 * and the showcase is chosen from copies that are stored by then.
 */
async function add(database: Transaction, person: Someone, place: number, sets: Favourites, dice: Dice) {
  const now = Date.now();
  const began = now - dice.between(40, 700) * DAY_MS;
  const at = (time: number) => new Date(time).toISOString();
  // Steps of seven spread the second words. Place 1, for example, gets "ash" and one of the five
  // words from "collector" to "drifter".
  const username = `${FIRST[place % FIRST.length]}-${LAST[(place * 7 + dice.below(5)) % LAST.length]}${dice.chance(0.3) ? dice.below(90) + 10 : ''}`;
  // The place adds one or two characters in base 36, as 96 becomes "2o", so a name has 28 at most.
  // Collectors who are 45 places apart share a first word but not this ending.
  const name = `${username.slice(0, 26)}${(place % 97).toString(36)}`;
  await database.query(
    `insert into auth.users (id, email, email_confirmed_at, created_at, updated_at) values ($1, $2, $3, $3, $3)`,
    [person.id, `${name}@collectors.example`, at(began)],
  );
  // Marks the account as made up. The check at the start of makeUpCollectors, the drawn portraits
  // and the moderators' list for signing in all depend on this row.
  await database.query('insert into private.made_up_collectors values ($1)', [person.id]);
  await database.query(
    `update public.users set username = $2, is_private = $3, hide_values = $4, favorite_pokemon = $5, share_wants = $6
     where id = $1`,
    [person.id, name, person.isPrivate, dice.chance(0.12), dice.below(151) + 1, dice.chance(0.9)],
  );

  // Three of four collectors have a photo.
  if (place % 4 !== 3)
    await database.query('update public.users set image = $2 where id = $1', [
      person.id,
      portraitOf(person.id),
    ]);

  const favourites = sample(sets, 3 + dice.below(5), dice, ({ appeal }) => appeal);
  // Squaring a roll between 0 and 1 moves it towards 0, so visits gather near today: a roll of 0.5
  // lies a quarter of the way back to the first day. Copies take their dates from these few
  // visits, give or take half an hour, and so arrive in batches.
  const visits = Array.from({ length: 4 + dice.below(8) }, () => now - dice.roll() ** 2 * (now - began));
  // The exponent makes most sets of a collector sparse and a few nearly complete.
  const copies = favourites.flatMap(({ cards }) =>
    sample(cards, Math.ceil(cards.length * dice.between(0.05, 0.5) ** 1.5), dice, allureOf('copy')).map(
      (card) => ({
        item_id: card.id,
        variant: card.printings.length > 0 ? dice.pick(card.printings) : 'n',
        quantity: 1 + (dice.chance(0.2) ? dice.below(3) : 0),
        condition: card.sealed ? null : dice.pick(CONDITIONS),
        created_at: at(dice.pick(visits) + dice.below(1800_000)),
      }),
    ),
  );
  const listNames = ['My Collection', ...sample(LIST_NAMES, dice.below(3), dice)];
  for (const [index, listName] of listNames.entries()) {
    // Deals the copies out in turn, so that each lands in exactly one list. With three lists, the
    // first gets copies 0, 3, 6 and so on.
    const share = copies.filter((_, copy) => copy % listNames.length === index);
    // One statement creates the list and fills it, since the copies need its new id. A list
    // without copies is created too. The first one is public without a roll of the dice, the
    // others by chance.
    await database.query(
      `with list as (
         insert into public.collections (user_id, name, is_public, created_at, updated_at) values ($1, $2, $3, $4, $4)
         returning id
       )
       insert into public.collection_items
         (user_id, client_id, collection_id, item_id, variant, quantity, condition, created_at, updated_at)
       select $1, gen_random_uuid(), list.id, item_id, variant, quantity, condition, created_at, created_at
       from list, jsonb_to_recordset($5::jsonb) as _ (item_id bigint, variant text, quantity integer, condition text,
         created_at timestamptz)`,
      [person.id, listName, index === 0 || dice.chance(0.8), at(began), JSON.stringify(share)],
    );
  }
  // The set is picked from all that are collected, not just from this person's favourites, so a
  // wish may be for a set they own nothing of.
  const wishes = sample(dice.pick(sets).cards, 3 + dice.below(12), dice, allureOf('wish')).map(
    ({ id }) => id,
  );
  await database.query(
    `with list as (
       insert into public.watchlists (user_id, name, is_default, created_at, updated_at)
       values ($1, 'Watchlist', true, $2, $2) returning id
     )
     insert into public.watchlist (user_id, client_id, watchlist_id, item_id, created_at, updated_at)
     select $1, gen_random_uuid(), list.id, item::bigint, $3::timestamptz, $3::timestamptz
     from list, jsonb_array_elements_text($4::jsonb) as item`,
    [person.id, at(began), at(dice.pick(visits)), JSON.stringify(wishes)],
  );
  // Takes up to six copies from public lists, so that the showcase reveals nothing private. The
  // remainder by seven mixes the cards in a repeatable way, and the copy's id settles ties.
  // Without any copies jsonb_agg gives null, which becomes an empty array.
  await database.query(
    `update public.users set showcase = (
       select coalesce(jsonb_agg(jsonb_build_object('itemId', item_id, 'variant', variant)), '[]') from (
         select item_id, variant from public.collection_items as copy join public.collections as list
           on list.id = collection_id where copy.user_id = $1 and is_public order by item_id % 7, copy.id limit 6) as chosen)
     where id = $1`,
    [person.id],
  );
}

async function befriend(database: Transaction, people: Someone[], dice: Dice) {
  // Everybody draws 3 to 32 people, the famous ones more often. Those who draw themselves lose
  // that entry and follow one person fewer.
  const pairs = people.flatMap(({ id }) =>
    sample(people, 3 + dice.below(30), dice, ({ fame }) => fame)
      .filter((other) => other.id !== id)
      .map((other) => [id, other.id]),
  );
  // Names of tables and columns can't be parameters, so they are put into the text. Both calls
  // below pass constants. The pairs travel as a single JSON parameter, however many there are.
  const insert = (table: string, columns: string, pairs: string[][]) =>
    database.query(
      `insert into ${table} (${columns}) select (pair ->> 0)::uuid, (pair ->> 1)::uuid
       from jsonb_array_elements($1::jsonb) as pair on conflict do nothing`,
      [JSON.stringify(pairs)],
    );
  await insert('public.follows', 'follower_id, followee_id', pairs);
  // The first six block whoever comes twenty places later: 0 blocks 20, and 5 blocks 25. This
  // needs at least 26 people.
  const quarrels = people.slice(0, 6).map(({ id }, place) => [id, people[place + 20]!.id]);
  await insert('private.blocks', 'user_id, blocked_id', quarrels);
  // The follows were drawn without regard to blocks, so those between two people who quarrel are
  // removed here, in both directions.
  await database.query(
    `delete from public.follows using private.blocks
     where (follower_id, followee_id) in ((user_id, blocked_id), (blocked_id, user_id))`,
  );
  await database.query('update public.users set mod_hide_username = true where id = $1', [people[7]!.id]);
}

/** A version-4 UUID from the seeded dice instead of real chance. */
function uuidFrom(dice: Dice): string {
  const digits = Array.from({ length: 32 }, () => dice.below(16).toString(16));
  // The thirteenth digit of a UUID tells its version and the seventeenth its variant, for which 8
  // is one of the valid values. The other 30 digits stay as drawn.
  digits[12] = '4';
  digits[16] = '8';
  return digits.join('').replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
