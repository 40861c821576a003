// All below is unused so far, meant for applications that load a custom font.

import { reportError } from '../../base/report';
import { addFamily } from '../../engine/text/fonts';
import { AssetManager } from '../../framework/assets/assetManager';
import { MiniFsSystem } from '../../framework/utils/miniFsSystem';

type Callback = (code: number, family?: string) => void;

/** Loads a font file. Calls back with code 0 and the font family, or with an error code. */
export function loadTTFFont(path: string, callback: Callback): void {
  if (MiniFsSystem.isEnable()) {
    const { loadFont } = MiniFsSystem.getPlatformApi()!;
    if (!loadFont) return callback(-4);
    MiniFsSystem.download(path, (code, _unused1, _unused2, localPath = '') => {
      if (code !== 0) {
        reportError(`load ttf file fail!${path},${code}`);
        callback(code);
        return;
      }
      loadFont(localPath, (fontCode, family) => {
        if (fontCode !== 0) reportError(`platform loadFont fail!${path},${fontCode}`);
        callback(fontCode, fontCode === 0 ? family : undefined);
      });
    });
    return;
  }
  if (typeof FontFace === 'undefined') return callback(-3);
  const family = path.slice(path.lastIndexOf('/') + 1).replace(/\.ttf$/, '');
  const face = new FontFace(family, `url('${AssetManager.instance.resolveUrl(path)}')`);
  document.fonts.add(face);
  face.load().then(
    () => {
      addFamily(family);
      callback(0, family);
    },
    (error) => {
      reportError('FontFace load ttf fail!', error);
      callback(-2);
    },
  );
}
