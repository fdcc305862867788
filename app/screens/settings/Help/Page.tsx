/*
 * Gives the help pages their layout. QuestionPage turns a list of questions into sections and ends
 * with a link to the contact screen, all inside Page, the scrolling frame that can also be used
 * alone for other content.
 */
import type { ReactNode } from 'react';
import { useNavigation } from '@react-navigation/core';
import { HeaderShadowScrollView } from '@app/components/ui/Header';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import styles from './Help.module.css';

interface Props {
  /**
   * Shown in the given order. The question's text is also the React key, so no two questions of a
   * list may be the same.
   */
  questions: readonly { question: string; answer: string }[];
  contactUs: string;
}

/** Questions with their answers, and the way to ask another one. */
export function QuestionPage({ questions, contactUs }: Props) {
  // The link passes no params, so the contact screen opens without a card as its subject.
  const navigation = useNavigation();
  return (
    <Page>
      {questions.map(({ question, answer }) => (
        <section key={question} className={styles.item}>
          <CustomText as="h2" className={styles.question}>
            {question}
          </CustomText>
          <CustomText as="p" className={styles.answer}>
            {answer}
          </CustomText>
        </section>
      ))}
      <Pressable className={styles.contact} onPress={() => navigation.navigate('Contact')}>
        {contactUs}
      </Pressable>
    </Page>
  );
}

/**
 * Used by QuestionPage above its definition, which works because components render only after the
 * module has been evaluated.
 */
export const Page = ({ children }: { children: ReactNode }) => (
  <HeaderShadowScrollView contentClassName={styles.page}>{children}</HeaderShadowScrollView>
);
