import { STRAVO_SUPABASE_URL } from '../config/stravo';
import styles from './Welcome.module.css';

/** What the app shows while there is nothing to browse yet: a hand of cards from the catalogue. */
const HAND = [30113259, 30099227, 30105244];

const pictureOf = (card: number) =>
  `${STRAVO_SUPABASE_URL}/storage/v1/object/public/assets/cards/${card}.webp`;

export function Welcome() {
  return (
    <main className={styles.screen}>
      <div className={styles.hand} aria-hidden="true">
        {HAND.map((card) => (
          // Without a network the hand is empty, and the words stand alone.
          <img
            key={card}
            src={pictureOf(card)}
            alt=""
            onError={({ currentTarget }) => (currentTarget.hidden = true)}
          />
        ))}
      </div>
      <h1>Varnelle</h1>
      <p>A home for your trading cards.</p>
    </main>
  );
}
