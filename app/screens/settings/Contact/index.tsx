/*
 * Collects an email address and a message and sends them with submitContact, with a subject line
 * if the route carries an item's id. Each field holds its own text and error key, while one state
 * for the whole form goes from 'ready' through 'sending' to 'sent' and decides what is locked.
 * Sending starts only after the address, the message and the connection have passed their checks.
 * A failure leads back to 'ready' with the text still in the fields.
 */
import { useRoute } from '@react-navigation/core';
import { useRef, useState } from 'react';
import { keyboard } from '@platform/keyboard';
import { EmailField, useField } from '@app/components/profile/fields';
import { Button } from '@app/components/ui/Button';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import { TextArea } from '@app/components/ui/TextField';
import { contactPrefillEmail } from '@app/lib/auth/emailAddress';
import { useSupabaseUser } from '@app/lib/auth/useSupabaseUser';
import { useItem } from '@app/lib/catalog/hooks';
import { errorMessageKey } from '@app/lib/functions';
import { useTranslation } from '@app/lib/i18n';
import { isNetworkOnline } from '@app/lib/network';
import { notify } from '@app/lib/notices';
import { useGuard } from '@app/lib/useGuard';
import { openStorePage } from '@app/services/appVersion';
import { CONTACT_MESSAGE_MAX, contactMessageProblem, submitContact } from '@app/services/contact';
import { useAppState } from '@app/store/useAppState';
import { recordErrorOnce } from '@app/utils/logs';
import styles from './Contact.module.css';

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** A message to the app's makers; with an item's id one about that card. */
export default function Contact() {
  const { t } = useTranslation();
  // The help pages open this screen without params, and the empty object keeps the destructuring
  // from throwing then. The cast checks nothing at run time.
  const { itemId } = (useRoute().params ?? {}) as { itemId?: string };
  const { item } = useItem(itemId);
  const isLoggedIn = useAppState(({ loginReducer }) => loginReducer.isLoggedIn);
  const known = contactPrefillEmail(useSupabaseUser()?.email);
  const email = useField();
  // A ref, since the flag changes nothing on the screen. It is never reset, so a field that the
  // user has emptied isn't filled in again.
  const hasTyped = useRef(false);
  const message = useField();
  const messageField = useRef<HTMLTextAreaElement>(null);
  const [state, setState] = useState<'ready' | 'sending' | 'sent'>('ready');
  const runGuarded = useGuard();

  // The address that was last offered as a prefill. The user may become known only after the first
  // render, so the address is compared in each one. Setting state during rendering makes React
  // render again at once; that pass finds both values equal and stops. Without setOffered the
  // condition would stay true and the rendering would never settle.
  const [offered, setOffered] = useState('');
  if (known !== offered) {
    setOffered(known);
    // eslint-disable-next-line react-hooks/refs -- What the user has typed is never replaced.
    if (known && !hasTyped.current) email.onChangeText(known);
  }

  // While the item has no data yet, the name is left empty and the id from the route takes the
  // place of the item's own, so the subject names an id from the start.
  const reportSubject = itemId
    ? t('screens:contact.reportSubject', { cardName: item?.name ?? '', cardId: item?.id ?? itemId })
    : undefined;

  // Each failed check returns before the state becomes 'sending', so the fields stay editable. The
  // button calls this through runGuarded and adds a finally that turns whatever isn't 'sent' into
  // 'ready', which also unlocks the form if submitContact throws.
  async function send() {
    if (!email.value) return email.setErrorKey('screens:contact.emailEmpty');
    if (!EMAIL.test(email.value.trim())) return email.setErrorKey('screens:login.checkEmailValid');
    // The problem is either 'empty' or, by the other branch, a message that is too short. Too long
    // a message is held back by the maxLength of the text area.
    const problem = contactMessageProblem(message.value);
    if (problem)
      return message.setErrorKey(
        `screens:contact.${problem === 'empty' ? 'messageEmpty' : 'messageTooShort'}`,
      );
    if (!isNetworkOnline()) return void notify({ messageKey: 'screens:contact.connectionError' }, 'error');
    keyboard.dismiss();
    setState('sending');
    const answer = await submitContact({ email: email.value, message: message.value, reportSubject });
    // The fields are read-only while sending, so their handlers can't set 'ready' in the meantime,
    // and the answer decides the next state.
    setState(answer.ok ? 'sent' : 'ready');
    if (answer.ok)
      return void notify({ messageKey: 'screens:contact.sentSuccess' }, 'success', { long: true });
    // Of the failures that come back as an answer, just 'bad_request' is recorded as an error; the
    // user gets a notice for the others as well.
    if (answer.code === 'bad_request') recordErrorOnce(new Error(`submit-contact failed (${answer.status})`));
    notify({ messageKey: errorMessageKey(answer.code)! }, 'error');
  }

  // The translation marks the link by tags, and splitting at both of them leaves three parts
  // without the tags: 'Rate us in <link>Play Store</link>!' becomes 'Rate us in ', 'Play Store'
  // and '!'. In a translation without the tags the whole text lands in beforeLink and the other
  // two are undefined.
  const [beforeLink, store, afterLink] = t('screens:contact.rateUsInStore', {
    store: t('screens:contact.storePlayStore'),
  }).split(/<\/?link>/);
  return (
    <HeaderShadowScrollView contentClassName={styles.page}>
      {isLoggedIn && (
        <CustomText as="p">
          {beforeLink}
          <Pressable className={styles.link} onPress={openStorePage}>
            {store}
          </Pressable>
          {afterLink}
        </CustomText>
      )}
      <CustomText as="p">{t('screens:contact.feedbackMessage')}</CustomText>
      <CustomText as="p">{t('screens:contact.missingCardsHelp')}</CustomText>
      <CustomText as="h2" variant="title">
        {t('screens:contact.sendMessage')}
      </CustomText>
      {reportSubject && (
        <CustomText as="p" className={styles.subject}>
          {reportSubject}
        </CustomText>
      )}
      <EmailField
        label={t('screens:contact.emailLabel')}
        value={email.value}
        errorKey={email.errorKey}
        readOnly={state === 'sending'}
        enterKeyHint="next"
        onChangeText={(text) => {
          hasTyped.current = true;
          email.onChangeText(text);
          // After a message has been sent the button is disabled. An edit in either field enables
          // it again, for another message.
          setState('ready');
        }}
        onSubmit={() => messageField.current?.focus()}
      />
      <TextArea
        ref={messageField}
        label={t('screens:contact.messageLabel')}
        rows={5}
        maxLength={CONTACT_MESSAGE_MAX}
        value={message.value}
        error={message.errorKey && t(message.errorKey)}
        readOnly={state === 'sending'}
        onChangeText={(text) => {
          message.onChangeText(text);
          setState('ready');
        }}
      />
      <Button
        mode="contained"
        disabled={state === 'sent'}
        loading={state === 'sending'}
        onPress={() =>
          void runGuarded(() =>
            send().finally(() => setState((state) => (state === 'sent' ? state : 'ready'))),
          )
        }
      >
        {t(state === 'sent' ? 'screens:contact.sendButtonSuccess' : 'screens:contact.sendButton')}
      </Button>
    </HeaderShadowScrollView>
  );
}
