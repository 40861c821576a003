// Entry point of the game: configures this deployment, then starts the engine and the login, which loads
// `src/game/main.ts`. The inline script `src/page/inline.ts` has run before.

import './base/polyfills';
import { AppCommandGroup } from './base/commands';
import { importCode } from './framework/assets/importCode';
import { showBootFailure, watchBootProgress } from './login/bootFailure';
import { installHost, installPlatformSdk } from './login/environment/developmentHost';
import { setupEnvironment } from './login/environment/environment';
import * as login from './login/loginEntry';
import * as ui from './login/ui/Login';
import { setMainLoader } from './projectCore/config/bootTaskUtils';
import { initBackButton } from './projectCore/platform/browserHistory';
import { Engine2DStarter, EngineStarer } from './projectCore/starter/engineStarer';
import { genlib, registerRecords } from './protocol/records/registerRecords';

const FRAME_RATE = 60;

const { LoginEntry } = login;

async function start(): Promise<void> {
  initBackButton();
  if (LOCAL_HOST) installPlatformSdk();
  setupEnvironment();
  if (LOCAL_HOST) installHost();
  registerRecords();
  const lobbyScriptSelector = 'link[as=script]:not([href*=deferredModules])';
  setMainLoader(() => importCode(() => import('./game/main'), lobbyScriptSelector));
  const entry = new LoginEntry();
  // Names by which the host page accesses the code.
  Object.assign(globalThis, { LoginEntry, login, ui, genlib });
  Object.assign(globalThis, { _LoginEntry_: LoginEntry, _login_: login, _ui_: ui, _genlib_: genlib });
  if (LOCAL_HOST && new URLSearchParams(location.search).has('test'))
    void import('./login/environment/testHandle').then(({ installTestHandle }) => installTestHandle());
  // The engine waits for the resource list, which may fail to load.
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

// `index.html` has already shown a message if the browser is too old.
if (!document.querySelector('.has-message')) start().catch((error) => showBootFailure('page', error));
