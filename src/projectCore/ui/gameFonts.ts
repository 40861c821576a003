import { reportError } from '../../base/report';
import { setFirstFonts, setOtherFonts } from '../../engine/text/fonts';
import type { FirstFonts, FontFamily } from '../../engine/text/fontTable';
import { AssetManager } from '../../framework/assets/assetManager';
import { type Reader, readAsset } from '../../framework/assets/readAsset';
import { loadOnce } from '../config/loadOnce';

const FOLDER = 'res/font/';
const read = (file: string, face: Reader<FontFace>): Promise<FontFace> =>
  readAsset(AssetManager.instance.addressOf(FOLDER + file), face);

/** Calls back when the letters of the title are there. Without them texts are drawn in the device's own. */
export function loadFonts(ready: () => void): void {
  let asked = false;
  const loadRest = (): void => {
    if (asked) return;
    asked = true;
    loadOnce<FontFamily[]>(`${FOLDER}others.json`, 'json', (families) => setOtherFonts(families ?? []));
  };
  loadOnce<FirstFonts>(`${FOLDER}first.json`, 'json', (fonts) => {
    void setFirstFonts(fonts ?? { fonts: [], families: [] }, read, loadRest)
      .catch((error) => reportError('fonts', error))
      .then(ready);
  });
}
