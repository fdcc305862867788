/*
 * Lays out the app's interface pieces on one long page, a titled section for each group, with
 * fixed sample data and texts from the texts module. Controls that should react keep their value
 * in the state of their own section, so a choice in one section leaves the others alone; the rest
 * get constant values and empty handlers. Only the buttons for going offline and for the global
 * message dispatch to the app's store, so the page has to be rendered beneath the store's
 * Provider.
 */
import { useState, type ReactNode } from 'react';
import { setGlobalDialog, setOffline } from '@app/actions/tempActions';
import { AvatarBasic } from '@app/components/profile/AvatarPicture';
import { BottomSheetCustom } from '@app/components/ui/BottomSheet';
import { OfflineBanner } from '@app/components/catalog/OfflineBanner';
import { BulkSelectToolbar } from '@app/components/cards/BulkSelectToolbar';
import { Button } from '@app/components/ui/Button';
import { CachedImage } from '@app/components/ui/CachedImage';
import { LanguageSelect } from '@app/components/catalog/CardLanguage';
import { Chip } from '@app/components/ui/Chip';
import { ConditionChips } from '@app/components/catalog/Condition';
import { MaterialDesignIcons, type GlyphName } from '@app/components/ui/Icon';
import { FIRST_GLYPHS } from '@app/components/ui/Icon/firstGlyphs';
import { GLYPHS } from '@app/components/ui/Icon/glyphs';
import { IconButton } from '@app/components/ui/IconButton';
import { ListFormFields } from '@app/components/lists/ListForm';
import {
  Divider,
  InfoContainer,
  ProgressBar,
  SkeletonBar,
  SkeletonGroup,
  SkeletonLine,
  SkeletonPill,
} from '@app/components/ui/placeholders';
import { BackSearchHeader, SearchBar } from '@app/components/ui/SearchBar';
import { SegmentedControl, SegmentedTabs, ToggleButtonGroup } from '@app/components/ui/Segments';
import { SelectAnchor, SelectMenu } from '@app/components/ui/SelectMenu';
import { AddingToPill, ItemTile, QuantityStepper } from '@app/components/entry/sheetPieces';
import { CustomText, type TextVariant } from '@app/components/ui/Text';
import { STRAVO_SUPABASE_URL } from '@app/config/stravo';
import { BulkRowsProvider, BulkSelectProvider, useBulkSelectActions } from '@app/lib/bulkSelect';
import type { Condition } from '@app/lib/userData/fields';
import { ALL_POKEMON_TYPES, POKEMON_TYPE_COLORS, textOnType } from '@app/lib/pokedex/typeColors';
import { GlobalDialog } from '@app/shell/GlobalDialog';
import { useAppDispatch } from '@app/store/useAppState';
import { ForceDark, tokens, useAppTokens } from '@app/theme';
import { Charts } from './Charts';
import styles from './Gallery.module.css';
import { Overlays } from './Overlays';
import { texts } from './texts';

/**
 * The first also serves the sample card below, the third lies behind the sheet in OverCamera, and
 * Pictures steps through all three.
 */
const PICTURES = [30113259, 30099227, 30105244];
const pictureOf = (card: number) =>
  `${STRAVO_SUPABASE_URL}/storage/v1/object/public/assets/cards/${card}.webp`;

/**
 * ItemTile takes the whole object, the list form only its image. Without "as const", productType
 * would widen from the literal 1 to number.
 */
const card = {
  name: texts.name,
  number: '12/102',
  setName: texts.list,
  productType: 1 as const,
  image: pictureOf(PICTURES[0]!),
};

/**
 * The sections used here are constants and functions declared further down. That works because
 * this body first runs when React renders it, after the whole module has been evaluated; calling
 * one of the constants while the module loads would throw.
 */
export function Gallery() {
  const dispatch = useAppDispatch();
  // ManyAtOnce is a component of its own because it calls the hook for bulk selection, and that
  // call has to happen beneath the two providers placed around it. Under Icons, both glyph tables
  // are spread into one object first, so a name found in both is drawn once and the React keys
  // stay unique.
  return (
    <main className={styles.page}>
      <Overlays />
      <GlobalDialog />
      <Section title="Buttons">
        <Buttons />
      </Section>
      <Section title="One of several">
        <Choices />
      </Section>
      <Section title="Menus">
        <Menus />
      </Section>
      <Section title="Search">
        <Search />
      </Section>
      <Section title="List form">
        <ListForm />
      </Section>
      <Section title="Pieces of sheets">
        <SheetPieces />
      </Section>
      <Section title="Over the camera">
        <OverCamera />
      </Section>
      <Section title="Many at once">
        <BulkSelectProvider>
          <BulkRowsProvider value={ROWS}>
            <ManyAtOnce />
          </BulkRowsProvider>
        </BulkSelectProvider>
      </Section>
      <Section title="Waiting and telling">
        <Waiting />
        <Button onPress={() => dispatch(setOffline(true))}>Go offline</Button>
        <Button onPress={() => dispatch(setGlobalDialog({ titleText: texts.title, bodyText: texts.body }))}>
          Message over everything
        </Button>
      </Section>
      <Section title="Charts">
        <Charts />
      </Section>
      <Section title="Pictures">
        <Pictures />
      </Section>
      <Section title="Texts">
        {(
          [
            'display',
            'headline',
            'title',
            'section',
            'bodyLarge',
            'bodyMedium',
            'bodySmall',
            'label',
            'caption',
          ] as TextVariant[]
        ).map((variant) => (
          <CustomText key={variant} as="p" variant={variant} numberOfLines={1}>
            {`${variant} · ${texts.name} · $1,234.56`}
          </CustomText>
        ))}
      </Section>
      <Section title="Icons">
        <div className={styles.row}>
          {(Object.keys({ ...FIRST_GLYPHS, ...GLYPHS }) as GlyphName[]).map((name) => (
            <MaterialDesignIcons key={name} name={name} accessibilityLabel={name} />
          ))}
        </div>
      </Section>
      <Section title="Colours">
        <Colors />
      </Section>
    </main>
  );
}

/**
 * The heading is an h2 with the look of the title variant: the tag gives the outline of the page,
 * the variant only the style.
 */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <CustomText as="h2" variant="title">
      {title}
    </CustomText>
    {children}
  </section>
);

/**
 * An undefined mode leaves the choice to Button's own default, and since it cannot name a row,
 * that row takes the key 'text'. Each row then shows the same four cases: plain, compact with an
 * icon, disabled and loading. The last button is drawn again under ForceDark, to be seen in dark
 * colours whatever the scheme of the page.
 */
const Buttons = () => (
  <>
    {([undefined, 'outlined', 'contained'] as const).map((mode) => (
      <div key={mode ?? 'text'} className={styles.row}>
        <Button mode={mode} onPress={() => {}}>
          {texts.add}
        </Button>
        <Button mode={mode} icon="plus" compact>
          {texts.add}
        </Button>
        <Button mode={mode} disabled>
          {texts.cancel}
        </Button>
        <Button mode={mode} loading>
          {texts.cancel}
        </Button>
      </div>
    ))}
    <div className={styles.row}>
      <IconButton icon="dots-vertical" accessibilityLabel="More" />
      <IconButton icon="pencil-outline" accessibilityLabel="Edit" disabled />
      <ForceDark>
        <span className={styles.camera}>
          <Button mode="contained">{texts.add}</Button>
        </span>
      </ForceDark>
    </div>
  </>
);

/**
 * Four of the toggle groups share one condition, so a choice in one shows in the others, which
 * makes their layouts easy to compare. The disabled group follows along without being a way to
 * choose.
 */
function Choices() {
  const [tab, setTab] = useState(0);
  // Holds null as well, because the nullable group can clear the choice. The start value '1' is
  // the second condition.
  const [condition, setCondition] = useState<string | null>('1');
  // The values are the indexes as strings, so they match the condition above and the fixed "0" of
  // the group with a single option.
  const options = texts.conditions.map((label, index) => ({ value: String(index), label }));
  // The tabs count with numbers, the toggle groups with strings. In the last control, index -1
  // matches no segment, so nothing is selected, and its empty handler keeps it so; its third
  // segment, index 2, is disabled.
  return (
    <>
      <SegmentedTabs
        options={texts.tabs.map((label, value) => ({
          value,
          label,
          icon: value === 0 ? 'cards-outline' : undefined,
        }))}
        value={tab}
        onChange={setTab}
      />
      <ToggleButtonGroup
        accessibilityLabel="Condition"
        options={options}
        value={condition}
        onChange={setCondition}
        nullable
      />
      <ToggleButtonGroup
        accessibilityLabel="Condition"
        options={options}
        value={condition}
        onChange={setCondition}
        equalWidth
        small
      />
      <ToggleButtonGroup
        accessibilityLabel="Condition"
        options={options}
        value={condition}
        onChange={setCondition}
        fullWidth
        selectedColor="#6F35FC"
      />
      <ToggleButtonGroup
        accessibilityLabel="Condition"
        options={options}
        value={condition}
        onChange={setCondition}
        grow
        disabled
      />
      <ToggleButtonGroup
        accessibilityLabel="Condition"
        options={options.slice(0, 1)}
        value="0"
        onChange={() => {}}
        titleStyleWhenSingle
      />
      <SegmentedControl
        segments={options.map(({ value, label }, index) => ({ key: value, label, disabled: index === 2 }))}
        selectedIndex={-1}
        onSelect={() => {}}
        fill="var(--primary-fill)"
        onFill="var(--on-primary)"
        accessibilityLabel="Nothing chosen"
      />
    </>
  );
}

/**
 * The list is long enough to need scrolling to the chosen entry, and its entries differ on
 * purpose. A remainder of 0 counts as false, so values 0, 3, 6, 9 and 12 get a trailing price,
 * such as $3.50 for 3, and the others none. The divider stands before value 3 alone.
 */
function Menus() {
  // Starts at an entry below the divider, so that openAtSelected has a selection away from the
  // top.
  const [currency, setCurrency] = useState(4);
  // Null means that no language is chosen yet. The first select offers two languages, de and sv,
  // that are not among its category's; the second has a single option and keeps null as its value.
  const [language, setLanguage] = useState<string | null>(null);
  return (
    <>
      <SelectMenu
        options={Array.from({ length: 14 }, (_, value) => ({
          value,
          label: `${texts.list} ${value}`,
          trailing: value % 3 ? undefined : `$${value}.50`,
          dividerBefore: value === 3,
        }))}
        value={currency}
        onSelect={setCurrency}
        openAtSelected
        testID="menu"
        anchor={(menu) => (
          <SelectAnchor {...menu} label={`${texts.list} ${currency}`} accessibilityLabel="Choose a list" />
        )}
      />
      <LanguageSelect
        options={['en', 'fr', 'de', 'sv']}
        categoryLanguages={['en', 'fr']}
        value={language}
        onChange={setLanguage}
      />
      <LanguageSelect options={['ja']} categoryLanguages={['ja']} value={null} onChange={setLanguage} />
    </>
  );
}

/**
 * The upper bar is held at an empty value and ignores typing, so its placeholder stays in view.
 * The header below starts with a query and follows what is typed.
 */
function Search() {
  const [query, setQuery] = useState(texts.name);
  return (
    <>
      <SearchBar value="" onChangeText={() => {}} placeholder={texts.search} />
      <BackSearchHeader value={query} onChangeText={setQuery} placeholder={texts.search} onBack={() => {}} />
    </>
  );
}

/**
 * The fields hold no state for these values themselves: each change goes through the setters here
 * and comes back as a property.
 */
function ListForm() {
  // Clearing the name turns the error from an empty string into 'required', so the error can be
  // seen by emptying the field.
  const [name, setName] = useState(texts.list);
  const [description, setDescription] = useState('');
  // Also decides the picture: a private list gets none, and switching to public supplies the
  // sample card's. One toggle thus shows the form both with and without an image.
  const [isPrivate, setPrivate] = useState(true);
  return (
    <div className={styles.surface}>
      <ListFormFields
        ns="listAddModal"
        name={name}
        nameError={name ? '' : 'required'}
        onChangeName={setName}
        description={description}
        onChangeDescription={setDescription}
        onSubmit={() => {}}
        imageUri={isPrivate ? undefined : card.image}
        onPickImage={() => {}}
        isPrivate={isPrivate}
        onTogglePrivate={() => setPrivate(!isPrivate)}
      />
    </div>
  );
}

/**
 * Pieces with a live value stand beside a fixed counterpart. The chips with a header follow the
 * condition while the disabled ones keep null, and the first stepper moves between 1 and 999 while
 * the locked one stays at 1.
 */
function SheetPieces() {
  const [quantity, setQuantity] = useState(1);
  const [condition, setCondition] = useState<Condition>('LP');
  return (
    <div className={styles.surface}>
      <div className={styles.row}>
        <AddingToPill name={texts.list} onPress={() => {}} a11yLabel={`Adding to ${texts.list}`} />
      </div>
      <ItemTile item={card} />
      <ConditionChips header value={condition} onChange={setCondition} />
      <ConditionChips disabled value={null} onChange={setCondition} />
      <div className={styles.row}>
        <QuantityStepper value={quantity} min={1} max={999} onChange={setQuantity} inputTestID="quantity" />
        <QuantityStepper value={1} min={1} max={999} onChange={setQuantity} lockedValue="1" />
      </div>
    </div>
  );
}

/**
 * ForceDark wraps the sheet as well as the picture, so both take dark colours in a light page too.
 * The sheet is not modal and cannot be dragged away; it rests at its first height, 45%, and can be
 * pulled up to 100%.
 */
const OverCamera = () => (
  <ForceDark>
    <div className={styles.picture}>
      <CachedImage uri={pictureOf(PICTURES[2]!)} fit="cover" />
      <BottomSheetCustom
        index={0}
        snapPoints={['45%', '100%']}
        modal={false}
        panDownToClose={false}
        cameraGradient
      >
        <CustomText as="p" className={styles.scanned}>
          {texts.name}
        </CustomText>
      </BottomSheetCustom>
    </div>
  </ForceDark>
);

/**
 * Common appears twice, so that one rarity covers more than one row.
 */
const RARITIES = ['Common', 'Common', 'Rare', 'Secret Rare', 'Promo'];
/**
 * Made once, outside the components, so the provider gets the same object at each render. The keys
 * are the indexes as strings, '0' to '4'.
 */
const ROWS = {
  keys: new Map(RARITIES.map((rarity, index) => [String(index), { rarity, productType: 1 as const }])),
};

/**
 * In ROWS.keys.keys() the first is the field that holds the Map, the second the Map's method. The
 * toolbar gets the same ids that the provider's rows are stored under, and the two must agree for
 * a selection to find its rows.
 */
function ManyAtOnce() {
  const selection = useBulkSelectActions();
  return (
    <>
      <Button onPress={selection.toggleSelectMode}>Select</Button>
      <BulkSelectToolbar visibleCardIds={[...ROWS.keys.keys()]} />
    </>
  );
}

/**
 * The skeleton pieces sit in the same container as the finished text and progress bar, so their
 * sizes can be compared. The pill gets a sample text rather than a width.
 */
const Waiting = () => (
  <>
    <OfflineBanner />
    <InfoContainer title={texts.section} titleRight={<Chip onPress={() => {}}>1M</Chip>}>
      <SkeletonGroup>
        <SkeletonLine variant="display" width="50%" />
        <SkeletonLine width="80%" />
        <div className={styles.row}>
          <SkeletonPill sample="+0.00%" />
          <SkeletonBar width={48} height={67} />
        </div>
      </SkeletonGroup>
      <Divider />
      <CustomText as="p" variant="bodyMedium">
        {texts.body}
      </CustomText>
      <ProgressBar progress={0.62} />
    </InfoContainer>
  </>
);

/**
 * Beside the picture that changes stand a cropped one, one whose path is made up, and avatars with
 * and without a photo.
 */
function Pictures() {
  // An index into PICTURES, which hides the sample card of the same name inside this function. The
  // button goes 0, 1, 2 and, through the remainder, back to 0. The same CachedImage stays mounted
  // and only its uri changes, so this shows the change from one picture to the next.
  const [card, setCard] = useState(0);
  return (
    <div className={styles.row}>
      <CachedImage uri={pictureOf(PICTURES[card]!)} alt="Card" className={styles.card} />
      <CachedImage uri={pictureOf(PICTURES[1]!)} fit="cover" className={styles.square} />
      <CachedImage uri="/nowhere.webp" className={styles.square} />
      <AvatarBasic size={48} />
      <AvatarBasic size={48} photoURL="https://elsewhere.example/a.png" />
      <Button onPress={() => setCard((card + 1) % PICTURES.length)}>Next card</Button>
    </div>
  );
}

function Colors() {
  // The palette is a list while the other tokens are single colours, so it is taken out before the
  // rest are mapped as swatches.
  const { chartPalette, ...colors } = useAppTokens();
  // Each swatch passes its own background to textOnType to get the colour of its label. A chart
  // colour is called light when the light palette contains it, whatever the present scheme, so one
  // that is in both palettes reads light. The colours serve as React keys and must not repeat
  // within a palette.
  return (
    <>
      <div className={styles.swatches}>
        {Object.entries(colors).map(([name, color]) => (
          <span key={name} style={{ background: color, color: textOnType(color) }}>
            {name}
          </span>
        ))}
        {chartPalette.map((color) => (
          <span key={color} style={{ background: color, color: textOnType(color) }}>
            {tokens.light.chartPalette.includes(color) ? 'light' : 'dark'} chart
          </span>
        ))}
        {ALL_POKEMON_TYPES.map((type) => (
          <span
            key={type}
            style={{ background: POKEMON_TYPE_COLORS[type], color: textOnType(POKEMON_TYPE_COLORS[type]) }}
          >
            {type}
          </span>
        ))}
      </div>
    </>
  );
}
