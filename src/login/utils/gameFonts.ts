import { reportError } from '../../base/report';
import { addFirstFonts, setFontFamilies } from '../../engine/text/fonts';
import type { FirstFont, FontFamily } from '../../engine/text/fontTable';
import { AssetManager } from '../../framework/assets/assetManager';
import { loadOnce } from '../../projectCore/config/bootTaskUtils';

const FOLDER = 'res/font/';

/** Calls back when the letters of the title are there. Without them texts are drawn in the device's own. */
export function loadFonts(ready: () => void): void {
  loadOnce<FirstFont[]>(`${FOLDER}first.json`, 'json', (fonts) => {
    addFirstFonts(fonts ?? [])
      .catch((error) => reportError('fonts', error))
      .then(ready);
  });
  loadOnce<FontFamily[]>(`${FOLDER}slices.json`, 'json', (families) =>
    setFontFamilies(families ?? [], (file) => AssetManager.instance.addressOf(FOLDER + file)),
  );
}
