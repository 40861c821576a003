import { expect, it } from 'vitest';
import { advanceTime } from '../../engine/ui/testing/uiKit';
import { PrinterUtil } from './printerUtil';

const FIVE_FRAMES = 80;

it('prints texts character by character, without incomplete tags', () => {
  const shown: (string | null)[] = [];
  const label = {
    isDisposed: false,
    set htmlText(text: string | null) {
      shown.push(text);
    },
  };
  const text = '狮<b>王</b><i>!</i>';
  const id = PrinterUtil.addPrinter(label, text);
  advanceTime(5 * FIVE_FRAMES);
  expect(shown).toEqual(['', '狮', '狮<b>王', text, text]);
  PrinterUtil.donePrinter(id);
  expect(shown.length).toBe(5);

  const [first, second] = [PrinterUtil.addPrinter(label, 'one'), PrinterUtil.addPrinter(label, 'two')];
  PrinterUtil.deletPrinter(first);
  shown.length = 0;
  PrinterUtil.donePrinter(second);
  advanceTime(5 * FIVE_FRAMES);
  expect(shown).toEqual(['two']);
  expect(PrinterUtil.addPrinter(label, '')).toBeNull();
});
