import { reportError } from '../../base/report';
import { setRemainingFonts, setStartupFonts } from '../../engine/text/fonts';
import type { FontFamily, StartupFonts } from '../../engine/text/fontTable';
import { AssetManager } from '../../framework/assets/assetManager';
import { type AssetReader, readAsset } from '../../framework/assets/readAsset';
import { loadOnce } from '../config/loadOnce';

const FOLDER = 'res/font/';
const read = (file: string, face: AssetReader<FontFace>): Promise<FontFace> =>
  readAsset(AssetManager.instance.resolveUrl(FOLDER + file), face);

/** Calls back when the letters of the title are there. Without them texts are drawn in the device's own. */
export function loadFonts(ready: () => void): void {
  let asked = false;
  const loadRest = (): void => {
    if (asked) return;
    asked = true;
    loadOnce<FontFamily[]>(`${FOLDER}others.json`, 'json', (families) => setRemainingFonts(families ?? []));
  };
  loadOnce<StartupFonts>(`${FOLDER}first.json`, 'json', (fonts) => {
    void setStartupFonts(fonts ?? { fonts: [], families: [] }, read, loadRest)
      .catch((error) => reportError('fonts', error))
      .then(ready);
  });
}
