/*
 * Lists the facts about a card in a section that folds: its set first, then the rows from
 * `useFacts`. Whether it is open is kept in the store's `themeReducer`, so the choice carries over
 * from one card to the next. A fact's links are drawn by `TypeChip` if it is about a type and by
 * `AboutLink` if not; both take the same `LinkProps`.
 */
import type { CSSProperties, ReactNode } from 'react';
import { toggleAboutExpanded } from '@app/actions/themeActions';
import { CollapseChevron, Collapsible } from '@app/components/ui/Collapsible';
import { InfoContainer } from '@app/components/ui/placeholders';
import { Pressable } from '@app/components/ui/Pressable';
import { CustomText } from '@app/components/ui/Text';
import type { CatalogItem, CatalogSet } from '@app/lib/catalog/queries';
import { useTranslation } from '@app/lib/i18n';
import { TCG_TYPE_COLORS, textOnType } from '@app/lib/pokedex/typeColors';
import { useAppDispatch, useAppState } from '@app/store/useAppState';
import { AboutSet } from './AboutSet';
import { useFacts, type FactLink } from './useFacts';
import styles from './About.module.css';

interface Props {
  /**
   * Supplies the set's name until `set` has loaded, so the set row need not wait for it.
   */
  item: CatalogItem;
  /** Null until it is loaded. */
  set: CatalogSet | null;
}

export function AboutContainer({ item, set }: Props) {
  const { t } = useTranslation();
  const dispatch = useAppDispatch();
  const expanded = useAppState(({ themeReducer }) => themeReducer.aboutExpanded);
  const facts = useFacts(item);
  const title = t('screens:card.about');
  return (
    <InfoContainer title={title} titleMarginBottom={0}>
      <Collapsible expanded={expanded} bottomSlop={8}>
        <div className={styles.rows}>
          {(set?.name ?? item.setName) && (
            <AboutRow label={t('screens:card.set')}>
              <AboutSet item={item} set={set} />
            </AboutRow>
          )}
          {facts.map((fact) => (
            <AboutRow key={fact.title} label={fact.title}>
              {fact.links.map((link, index) => {
                // Both components accept the same props, so the choice can be made per fact
                // without branching in the markup.
                const Link = fact.isType ? TypeChip : AboutLink;
                // With three links the indexes are 0, 1 and 2, and only 2 is last; a single link
                // is last at once and gets no comma.
                const isLast = index === fact.links.length - 1;
                return <Link key={link.text} link={link} hint={fact.hint} isLast={isLast} />;
              })}
            </AboutRow>
          ))}
        </div>
      </Collapsible>
      <CollapseChevron expanded={expanded} label={title} onPress={() => dispatch(toggleAboutExpanded())} />
    </InfoContainer>
  );
}

const AboutRow = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className={styles.row}>
    <CustomText className={styles.label}>{label}</CustomText>
    <div className={styles.values}>{children}</div>
  </div>
);

interface LinkProps {
  link: FactLink;
  hint: string;
  isLast: boolean;
}

/**
 * The comma is part of the pressable text, so it cannot wrap onto a line of its own: links A, B
 * and C read "A," "B," "C".
 */
const AboutLink = ({ link: { text, label, onPress }, hint, isLast }: LinkProps) => (
  <Pressable accessibilityLabel={label} aria-description={hint} onPress={onPress} className={styles.link}>
    {isLast ? text : `${text},`}
  </Pressable>
);

/**
 * Chip colour for a type that the table does not list.
 */
const UNKNOWN_TYPE = '#888888';

function TypeChip({ link: { text, label, onPress }, hint }: LinkProps) {
  // `Object.hasOwn` keeps inherited names such as `constructor` from passing for a type. The text
  // colour is then worked out from the result, fallback included.
  const color = Object.hasOwn(TCG_TYPE_COLORS, text) ? TCG_TYPE_COLORS[text]! : UNKNOWN_TYPE;
  return (
    <Pressable
      accessibilityLabel={label}
      aria-description={hint}
      onPress={onPress}
      className={styles.type}
      style={{ '--type': color, color: textOnType(color) } as CSSProperties}
    >
      {text}
    </Pressable>
  );
}
