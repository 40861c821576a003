import { reportError } from '../../base/report';
import { setRemainingFonts, setStartupFonts } from '../../engine/text/fonts';
import type { FontFamily, StartupFonts } from '../../engine/text/fontTable';
import { AssetManager } from '../../framework/assets/assetManager';
import { type AssetDecoder, readAsset } from '../../framework/assets/readAsset';
import { loadAssetData } from '../config/loadAssetData';

const FOLDER = 'res/font/';
const readFont = (file: string, decode: AssetDecoder<FontFace>): Promise<FontFace> =>
  readAsset(AssetManager.instance.resolveUrl(FOLDER + file), decode);

/** Loads the fonts of the title screen, then calls back. If they fail, texts use fonts of the device. */
export function loadFonts(callback: () => void): void {
  let hasRequestedOthers = false;
  /** Called for each character that the title screen's fonts lack. */
  const loadOtherFonts = (): void => {
    if (hasRequestedOthers) return;
    hasRequestedOthers = true;
    loadAssetData<FontFamily[]>(`${FOLDER}others.json`, 'json', (families) =>
      setRemainingFonts(families ?? []),
    );
  };
  loadAssetData<StartupFonts>(`${FOLDER}first.json`, 'json', (fonts) => {
    void setStartupFonts(fonts ?? { fonts: [], families: [] }, readFont, loadOtherFonts)
      .catch((error) => reportError('fonts', error))
      .then(callback);
  });
}
