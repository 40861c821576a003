// What the film asks of the running game: one scene after the other, each over the empty lobby.

import { getTimer } from '../../src/base/getTimer';
import { ModuleId } from '../../src/data/features';
import { areFontsLoading } from '../../src/engine/text/fonts';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { type Game, scenesOf } from './scenes';

/** Opening motions are over by then, and what they asked for is drawn: a busy machine draws few frames. */
const MOTION_MS = 900;
const MOTION_FRAMES = 6;
const PATIENCE_MS = 8000;

const game: Game = {
  service: serviceOf,
  open: (id, data) => GameModuleMgr.me.openModule(id, data),
};
const nextFrame = (): Promise<number> => new Promise((done) => requestAnimationFrame(done));

/** Everything that was asked for is there, and has come to rest. */
async function rest(): Promise<void> {
  const start = getTimer();
  let since = start;
  let frames = 0;
  while (getTimer() - start < PATIENCE_MS && (frames < MOTION_FRAMES || getTimer() - since < MOTION_MS)) {
    await nextFrame();
    frames++;
    if (!AssetManager.instance.isLoading && !areFontsLoading()) continue;
    since = getTimer();
    frames = 0;
  }
}

/** Nothing is on its way any more. */
async function loaded(): Promise<void> {
  do await nextFrame();
  while (AssetManager.instance.isLoading);
}

const film = {
  game,
  rest,
  loaded,
  /** What the pictures of figures and effects take. */
  figureBytes: (): number =>
    AssetManager.instance
      .usingAssets()
      .reduce((sum, { url, size }) => (url.startsWith('res/battle/avatar/') ? sum + size : sum), 0),
  /** The lobby as it greets nobody. */
  async clear(): Promise<void> {
    PopupModuleMgr.me.startPopup = () => {};
    GameModuleMgr.me.closeModuleAll();
    // The first answer takes nothing and pays nothing.
    for (const cover of document.querySelectorAll('.host-cover')) cover.querySelector('button')?.click();
    game.open(ModuleId.Challenge);
    await nextFrame();
  },
  async show(module: string, index: number): Promise<void> {
    await film.clear();
    const { data, play } = scenesOf(module)[index];
    if (play) await play(game);
    else game.open(ModuleId[module as keyof typeof ModuleId], data?.(game));
    await rest();
  },
};
declare global {
  interface Window {
    film: typeof film;
  }
}
window.film = film;
