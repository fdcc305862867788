/*
 * Shows the privacy policy as static markup in a scrolling page. The app's name, the support
 * address and the web host come from the configuration, so a change there reaches the text by
 * itself. Everything else is written out here and doesn't pass through the translations. The text
 * describes what the app collects, why, and who receives it, so a change to the analytics, the
 * scanner's use of the camera, the sign-in providers or the deletion of accounts may need a change
 * of wording here too.
 */
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { displayName } from '@app/config/appInfo';
import { SUPPORT_EMAIL, WEB_HOST } from '@app/config/product';
import styles from './Legal.module.css';

/** The legal text stays in English in every language. */
export default function Privacy() {
  return (
    <HeaderShadowScrollView isText contentClassName={styles.page}>
      <div lang="en" dir="ltr">
        <p>
          We, the makers of {displayName}, care about your privacy. This policy covers the app and our
          website. By using them you accept it.
        </p>
        <h2>1. Information we collect</h2>
        <ul>
          <li>
            <strong>Account information:</strong> your email address, username and password. If you sign in
            with Google or Apple, we get your email address from them, and from Google also your name and
            profile picture.
          </li>
          <li>
            <strong>User content:</strong> your profile picture and list images, and your collection: cards,
            quantities, conditions, grades and certificate numbers, custom values, notes, purchase and sale
            prices, and watchlists.
          </li>
          <li>
            <strong>Messages:</strong> your email address and your message when you write to us from the app.
          </li>
          <li>
            <strong>Device and usage data:</strong> the features you use, the cards and sets you view, search
            terms, your type of device, operating system and app version, IP address, crash reports and
            performance data. This includes anonymous statistics of the scanner and the centering tool, which
            are not linked to your account.
          </li>
          <li>
            <strong>Identifiers:</strong> your account&apos;s user id, a push token, a random install id made
            by the app, and on Android the advertising id and an app instance id, both collected by our
            analytics provider.
          </li>
          <li>
            <strong>Camera:</strong> the scanner works on your device. Camera images are not uploaded.
          </li>
        </ul>
        <h2>2. How we use it</h2>
        <ul>
          <li>To run the features of the app.</li>
          <li>To sync and back up your collection.</li>
          <li>To record your collection&apos;s value once a day for its history chart.</li>
          <li>
            To combine the collections and watchlists of all users, without identifying anyone, into community
            statistics such as popular and trending cards.
          </li>
          <li>To send the push notifications that you turn on.</li>
          <li>To answer your messages.</li>
          <li>To improve performance and experience.</li>
          <li>To tell you of important changes, such as changes of our terms or of this policy.</li>
          <li>To detect and prevent fraud and misuse.</li>
        </ul>
        <h2>3. Data deletion</h2>
        <p>
          You can delete your account and its data at any time in the app, under Settings, Delete Account, or
          without the app by email. The steps, and what is deleted and kept, are described at https://
          {WEB_HOST}/delete-account.
        </p>
        <h2>4. Cookies, analytics and tracking</h2>
        <p>
          Our website may use cookies. The app uses analytics and crash reporting, tied to your account&apos;s
          user id while you are signed in. On Android the analytics provider may collect the advertising id,
          which you can reset or delete in your device&apos;s settings. The app shows no ads and doesn&apos;t
          track you across other companies&apos; apps or websites.
        </p>
        <p>
          We record whether an install came from our own store ads (the campaign or search keyword), under the
          random install id. On Android this includes the install referrer that the Play store gives (the link
          or ad, and the times of the click and of the install) and the analytics app instance id. The
          advertising id is not used for this. The analytics provider records the install source too. It is
          not used for cross-app tracking.
        </p>
        <h2>5. Outside service providers</h2>
        <p>We work with:</p>
        <ul>
          <li>
            cloud hosting, database and storage providers, for accounts, collections, images, value history
            and anonymous app statistics;
          </li>
          <li>
            analytics and crash-reporting providers, for the usage of the app and the website, crash reports
            and performance data;
          </li>
          <li>
            providers that deliver push notifications and email, for the notifications you turn on and the
            messages we send;
          </li>
          <li>Google and Apple, for signing in when you choose to.</li>
        </ul>
        <p>They work under their own privacy policies. We don&apos;t sell your personal data.</p>
        <h2>6. Children&apos;s privacy</h2>
        <p>
          {displayName} is not meant for children under 13, and we don&apos;t knowingly collect their data. If
          you believe that your child has given us data, write to us and we delete it.
        </p>
        <h2>7. Your privacy rights</h2>
        <p>
          Depending on where you live, laws such as the CCPA or the GDPR give you the right to access,
          correct, delete or restrict the use of your data.
        </p>
        <h2>8. Data security</h2>
        <p>
          We take reasonable measures to protect your data, but no transmission or storage is completely
          secure.
        </p>
        <h2>9. Changes to this policy</h2>
        <p>
          We post updates in the app and on our website. By using {displayName} after a change you accept it.
        </p>
        <h2>10. Contact</h2>
        <p>Questions about this policy? Write to {SUPPORT_EMAIL}.</p>
      </div>
    </HeaderShadowScrollView>
  );
}
