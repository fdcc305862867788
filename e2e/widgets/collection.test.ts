// The widget of somebody's collection, from the home screen to their leaving.
import { expect, inject, test } from 'vitest';
import { addCopies, becomeCollector } from '../support/collector';
import { phonesForThisFile } from '../support/phones';
import { tracesOf } from '../support/traces';

const phones = phonesForThisFile();

const CARD = `
  INSERT INTO sets (id, category_id, name) VALUES (1, 3, 'Tidepool');
  INSERT INTO items (id, category_id, set_id, name, product_type, variants) VALUES (1, 3, 1, 'Otter', 1, '["n"]');`;

test('a widget shows what its list is worth, follows it, and forgets it with its owner', async () => {
  // A wide window, where the app runs in the drawn phone with its home screen.
  const page = await phones.open({
    viewport: { width: 1100, height: 940 },
    isMobile: false,
    hasTouch: false,
  });
  await becomeCollector(page, inject('address'), CARD);
  await page.goto(`${inject('address')}/phone/?open=/e2e/app/?real-card`);
  const phone = page.frameLocator('iframe');
  const frame = () => page.frames().find((each) => each !== page.mainFrame())!;
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await phone.getByRole('tab', { name: 'Collection' }).click();
  await phone.getByRole('button', { name: /^My Collection, 0 cards/ }).waitFor();

  await press('Home');
  await press('Widgets');
  await press('Portfolio Value');
  await phone.getByRole('radio', { name: 'All Lists', checked: true }).waitFor();
  const question = page.waitForRequest(/get-widget-data/);
  await phone.getByRole('button', { name: 'Save' }).click();
  const { widgetToken } = (await question).postDataJSON();
  const widget = page.getByRole('region', { name: 'Portfolio Value widget' });
  await widget.getByText('$0', { exact: true }).waitFor();

  const copies = { itemId: '1', quantity: 3, customValue: 7, customValueCurrency: 'USD' };
  await addCopies(frame(), [copies]);
  await widget.getByText('$21', { exact: true }).waitFor();

  // The list can be chosen for the widget by its name now.
  await widget.getByRole('button', { name: 'Change this widget' }).click();
  await press('Settings');
  await phone.getByRole('radio', { name: 'My Collection' }).click();
  await phone.getByRole('button', { name: 'Save' }).click();
  await widget.getByText('My Collection').waitFor();

  // A tap opens the list, which shows the same value. The hidden tab beneath shows it too.
  await widget.getByRole('button', { name: /^My Collection \$21/ }).click();
  await phone.getByText('$21').filter({ visible: true }).first().waitFor();

  const traces = [widgetToken, 'My Collection', '$21'];
  await expect.poll(() => tracesOf(page, traces)).not.toEqual([]);
  await frame().evaluate(() => void app.navigate('Settings'));
  await phone.getByRole('button', { name: 'Log Out' }).click();
  await phone.getByRole('button', { name: 'OK' }).click();
  await press('Home');
  await widget.getByText('Log in to see your cards here.').waitFor();
  await expect.poll(() => tracesOf(page, traces)).toEqual([]);
});
