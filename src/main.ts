// The game begins here: what this deployment offers, then the engine, then the login, which loads src/game/main.ts.
// Before it, src/page/inline.ts has run in the page.

import './base/olderPhones';
import { AppCommandGroup } from './base/commands';
import { importCode } from './framework/assets/importCode';
import { showBootFailure, watchBootProgress } from './login/bootWatch';
import { installHost, installKit } from './login/environment/developmentHost';
import { setupEnvironment } from './login/environment/environment';
import * as login from './login/loginEntry';
import * as ui from './login/ui/Login';
import { setMainLoader } from './projectCore/config/bootTaskUtils';
import { guardHistory } from './projectCore/platform/browserHistory';
import { Engine2DStarter, EngineStarer } from './projectCore/starter/engineStarer';
import { genlib, registerRecords } from './protocol/records/registerRecords';

const FRAME_RATE = 60;

const { LoginEntry } = login;

async function start(): Promise<void> {
  guardHistory();
  if (LOCAL_HOST) installKit();
  setupEnvironment();
  if (LOCAL_HOST) installHost();
  registerRecords();
  const beforeLobby = 'link[as=script]:not([href*=deferredParts])';
  setMainLoader(() => importCode(() => import('./game/main'), beforeLobby));
  const entry = new LoginEntry();
  // By these names the host's page reaches what has been loaded.
  Object.assign(globalThis, { LoginEntry, login, ui, genlib });
  Object.assign(globalThis, { _LoginEntry_: LoginEntry, _login_: login, _ui_: ui, _genlib_: genlib });
  if (LOCAL_HOST && new URLSearchParams(location.search).has('test'))
    void import('./login/environment/testHandle').then(({ installTestHandle }) => installTestHandle());
  // The engine waits for the list of resources, which may not come.
  const engine = new AppCommandGroup();
  watchBootProgress(engine, () => 'engine');
  const main = (): void => {
    engine.success();
    entry.main();
  };
  EngineStarer.start(new Engine2DStarter(640, 1136, FRAME_RATE), { main }, (error) =>
    showBootFailure('engine', error),
  );
}

// The page has told browsers that are too old.
if (!document.querySelector('.told')) start().catch((error) => showBootFailure('page', error));
