/*
 * Shows the terms of use as static markup, laid out with the same styles as the privacy policy.
 * The app's name, the site and the support address are filled in from the configuration; the rest
 * is fixed text outside the translations. Some statements also stand in the privacy policy and
 * have to agree with it: the minimum age of 13, and the way to delete an account, in the app or
 * through the delete-account page. Others describe features, such as public lists, reports and
 * blocking, and depend on how those behave.
 */
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { displayName } from '@app/config/appInfo';
import { SITE, SUPPORT_EMAIL } from '@app/config/product';
import styles from './Legal.module.css';

/** The legal text stays in English in every language. */
export default function Terms() {
  return (
    <HeaderShadowScrollView isText contentClassName={styles.page}>
      <div lang="en" dir="ltr">
        <p>Last revised on 27 October 2026</p>
        <p>
          1. <strong>Introduction.</strong> These terms govern your use of {displayName}. By using the app you
          accept them. If you don&apos;t, please don&apos;t use it.
        </p>
        <p>
          2. <strong>Eligibility.</strong> {displayName} is not meant for children under 13. You must be at
          least 13 years old and able to enter into a binding contract.
        </p>
        <p>
          3. <strong>Independent status and intellectual property.</strong> {displayName} is an independent
          app, made by fans for collectors. It is not affiliated with, endorsed or sponsored by Nintendo,
          Creatures Inc., Game Freak or The Pokémon Company International. All Pokémon trademarks, logos and
          other rights belong to their owners.
        </p>
        <p>
          4. <strong>User accounts.</strong> Some features need an account. Keep your login credentials to
          yourself: you answer for everything that is done under your account. Tell us if you suspect misuse.
        </p>
        <p>
          5. <strong>User content.</strong> You may upload, store and share information and images about your
          collection. You keep ownership of them, and grant us a limited, non-exclusive, worldwide,
          royalty-free licence to host, display and distribute them, only to run and improve the service.
        </p>
        <p>
          6. <strong>Prohibited conduct.</strong> You agree not to:
        </p>
        <ul>
          <li>post illegal, harmful or offensive content;</li>
          <li>harass, abuse or impersonate other users;</li>
          <li>scrape, hack, reverse engineer or disrupt the service;</li>
          <li>spread spam, malware or unauthorised advertising.</li>
        </ul>
        <p>We may remove content that violates these terms and suspend the accounts behind it.</p>
        <p>
          7. <strong>User content and community guidelines.</strong> Your username, your profile picture and
          the names, descriptions and images of your public lists can be seen by other users and by anyone who
          gets a link to them. Lists are public unless you make them private.
        </p>
        <p>What others can see must not contain:</p>
        <ul>
          <li>offensive, hateful, sexual or harassing usernames;</li>
          <li>offensive, hateful, sexual or harassing names or descriptions of lists;</li>
          <li>offensive, sexual, violent or otherwise inappropriate profile pictures or list images.</li>
        </ul>
        <p>
          Usernames and the names and descriptions of lists are screened automatically, and some words are
          refused.
        </p>
        <p>
          You can report users and lists from within the app. We review reports; what several people have
          reported may be hidden from others until then. Blocking someone removes the follows between you and
          hides each of you from the other. You can undo it in the settings.
        </p>
        <p>Accounts that break these guidelines may be restricted or suspended.</p>
        <p>
          8. <strong>Privacy.</strong> Our privacy policy tells how we handle your data. By using the app you
          accept it.
        </p>
        <p>
          9. <strong>Changes to the service.</strong> We may change, suspend or end the service at any time,
          with or without notice, and without liability.
        </p>
        <p>
          10. <strong>Termination.</strong> You may stop using {displayName} at any time, and delete your
          account with its data in the app, under Settings, Delete Account. Without the app you can do so as
          described at {SITE}/delete-account. We may suspend or end your access if you violate these terms, or
          to protect the service and its users.
        </p>
        <p>
          11. <strong>Disclaimers.</strong> The service is provided &quot;as is&quot; and &quot;as
          available&quot;, without warranties of availability, reliability or accuracy.
        </p>
        <p>
          12. <strong>Limitation of liability.</strong> To the extent that the law allows, we are not liable
          for indirect, incidental, special or consequential damages.
        </p>
        <p>
          13. <strong>Indemnification.</strong> You hold us harmless for claims that arise from your misuse of
          the service or your violation of these terms.
        </p>
        <p>
          14. <strong>Dispute resolution and governing law.</strong> If a dispute can&apos;t be settled
          between us:
        </p>
        <ul>
          <li>
            it is resolved by binding arbitration under the rules of the American Arbitration Association;
          </li>
          <li>you and we waive the right to a jury trial and to class actions;</li>
          <li>these terms are governed by the laws of the State of California, USA.</li>
        </ul>
        <p>
          15. <strong>Changes to these terms.</strong> We update the date at the top with each change. By
          using the app after a change you accept it.
        </p>
        <p>
          16. <strong>Contact.</strong> Questions about these terms? Write to {SUPPORT_EMAIL}.
        </p>
      </div>
    </HeaderShadowScrollView>
  );
}
