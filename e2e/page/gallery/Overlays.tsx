/*
 * Opens dialogs, a modal panel and two bottom sheets from a row of buttons, and writes what came
 * of them into a line of text. One state value names the overlay that is shown, so opening one
 * takes the place of another; the confirm dialogs run apart from it, through their own hook.
 * Callbacks add their outcome to a list that only grows, and the line shows it in order, joined by
 * commas.
 */
import { useRef, useState } from 'react';
import { BottomSheetCustom, SheetFooterButton, type BottomSheetHandle } from '@app/components/ui/BottomSheet';
import { Button } from '@app/components/ui/Button';
import { Dialog, useConfirmDialog } from '@app/components/ui/Dialog';
import { ListFormActions, ListFormTitle } from '@app/components/lists/ListForm';
import { dialogStyles, Modal } from '@app/components/ui/Modal';
import { ItemTile, SheetActions, sheetStyles } from '@app/components/entry/sheetPieces';
import { CustomText } from '@app/components/ui/Text';
import { TextField } from '@app/components/ui/TextField';
import styles from './Gallery.module.css';
import { texts } from './texts';

/**
 * 'slow' and 'loading' are two stages of the same dialog: first the question, then the wait after
 * it is confirmed.
 */
type Shown = 'plain' | 'slow' | 'loading' | 'panel' | 'sheet' | 'places';

/** Whatever stands before the page, and a line that tells what became of it. */
export function Overlays() {
  // Undefined means that none of these overlays is open.
  const [shown, setShown] = useState<Shown>();
  const [happened, setHappened] = useState<string[]>([]);
  // Shared by the panel and the first sheet, so a name typed in one is already there in the other.
  // While it is empty, the sheet's save button is disabled.
  const [name, setName] = useState('');
  // The hook hands back an element as well as a function; confirm can show nothing unless that
  // element is rendered below.
  const { confirm, dialog } = useConfirmDialog();
  const sheet = useRef<BottomSheetHandle>(null);
  // Builds on the previous list rather than on the one from this render, so several outcomes told
  // before the next render are all kept.
  const tell = (what: string) => setHappened((before) => [...before, what]);
  const close = () => setShown(undefined);

  // Each request carries a name, which tells in the line whose answer came.
  const ask = (which: string, again?: boolean) =>
    confirm({
      title: texts.title,
      body: texts.body,
      icon: 'trash-can-outline',
      destructive: true,
      confirmText: texts.remove,
      cancelText: texts.cancel,
      onConfirm: () => tell(`${which} confirmed`),
      // With again set, the answer to one request makes another from inside its own callback. The
      // third is asked without again, so the chain ends there: cancelling the first adds "first
      // cancelled" and asks the third.
      onCancel: () => {
        tell(`${which} cancelled`);
        if (again) ask('third');
      },
    });

  return (
    <section className={styles.section}>
      <div className={styles.row}>
        <Button mode="outlined" onPress={() => ask('first')}>
          Ask
        </Button>
        <Button
          mode="outlined"
          onPress={() => {
            // Both requests are made in one event, before React renders again, so the second comes
            // while the first has no answer yet.
            ask('first', true);
            ask('second');
          }}
        >
          Ask twice
        </Button>
        <Button
          mode="outlined"
          onPress={() =>
            confirm({
              title: texts.title,
              confirmText: texts.remove,
              cancelText: texts.cancel,
              secondaryText: texts.keep,
              // This request has three outcomes, of which two are told; cancelling it leaves the
              // line as it was.
              onSecondary: () => tell('kept'),
              onConfirm: () => tell('removed'),
            })
          }
        >
          Three ways
        </Button>
        <Button mode="outlined" onPress={() => setShown('plain')}>
          Tell
        </Button>
        <Button mode="outlined" onPress={() => setShown('slow')}>
          Busy
        </Button>
        <Button mode="outlined" onPress={() => setShown('panel')}>
          Panel
        </Button>
        <Button mode="outlined" onPress={() => setShown('sheet')}>
          Sheet
        </Button>
        <Button mode="outlined" onPress={() => setShown('places')}>
          Sheet with places
        </Button>
      </div>
      <CustomText as="p" variant="bodySmall" data-testid="happened">
        {happened.join(', ')}
      </CustomText>
      {dialog}
      <Dialog visible={shown === 'plain'} onDismiss={close} bodyText={texts.body} />
      <Dialog
        visible={shown === 'slow' || shown === 'loading'}
        onDismiss={close}
        titleText={texts.title}
        confirm={() => {
          // The dialog is visible in both stages, so this step keeps it open and only turns on its
          // loading state. No timer ends the wait: it lasts until the dialog is dismissed or
          // another overlay is chosen.
          tell('removing');
          setShown('loading');
        }}
        confirmText={texts.remove}
        loading={shown === 'loading'}
      />
      <Modal
        visible={shown === 'panel'}
        onDismiss={close}
        showCloseButton
        scrollable
        accessibilityLabel={texts.add}
      >
        <div className={`${dialogStyles.content} ${dialogStyles.contentFirst} ${styles.panel}`}>
          <ListFormTitle title={texts.add} />
          <TextField label={texts.name} value={name} onChangeText={setName} autoFocus />
          <ListFormActions onCancel={close} onSave={close} />
        </div>
      </Modal>
      <BottomSheetCustom
        index={shown === 'sheet' ? 0 : -1}
        onChange={(index) => {
          // A negative index means closed. The state has to follow when the sheet closes by
          // itself: if it stayed at 'sheet', the button would set the value it already has and the
          // sheet would not open again.
          tell(`sheet at ${index}`);
          if (index < 0) close();
        }}
        testID="sheet"
      >
        <div className={sheetStyles.content}>
          <CustomText as="h2" className={sheetStyles.title}>
            {texts.add}
          </CustomText>
          <ItemTile
            item={{ name: texts.name, number: '7', setName: texts.list, productType: 1, image: null }}
          />
          <TextField label={texts.name} value={name} onChangeText={setName} />
          <SheetActions onCancel={close} onSave={close} saveDisabled={!name} />
        </div>
      </BottomSheetCustom>
      <BottomSheetCustom
        ref={sheet}
        index={shown === 'places' ? 0 : -1}
        snapPoints={['45%', '90%']}
        collapseOnBack
        onChange={(index) => {
          // The footer moves this sheet through its handle, without touching the state. Index 1 is
          // the second height, 90%, and is told as "places at 1"; after close(), it is this
          // callback that brings the state back.
          tell(`places at ${index}`);
          if (index < 0) close();
        }}
        footer={
          <>
            <SheetFooterButton
              label={texts.cancel}
              labelColor="var(--primary-text)"
              onPress={() => sheet.current?.close()}
            />
            <SheetFooterButton
              label={texts.add}
              color="var(--primary-fill)"
              labelColor="var(--on-primary)"
              onPress={() => sheet.current?.snapToIndex(1)}
            />
          </>
        }
        testID="places"
      >
        <div className={sheetStyles.content}>
          {Array.from({ length: 30 }, (_, index) => (
            <CustomText as="p" key={index}>
              {`${texts.name} ${index + 1}`}
            </CustomText>
          ))}
        </div>
      </BottomSheetCustom>
    </section>
  );
}
