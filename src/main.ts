// Entry point of the game: configures this deployment, then starts the engine and the login, which loads
// `src/game/main.ts`. The inline script `src/page/inline.ts` has run before.

import './base/polyfills';
import { AppCommandGroup } from './base/commands';
import { importCode } from './framework/assets/importCode';
import { setupEnvironment } from './login/environment/environment';
import { installPlatformSdk, simulatePlatform } from './login/environment/simulatedPlatform';
import { installTestApi } from './login/environment/testApi';
import * as login from './login/loginEntry';
import { monitorStartup, showStartupFailure } from './login/startupMonitor';
import * as ui from './login/ui/Login';
import { BootTaskUtils, setMainLoader } from './projectCore/config/bootTaskUtils';
import { initBackButton } from './projectCore/platform/browserHistory';
import { Engine2DStarter, EngineStarer } from './projectCore/starter/engineStarer';
import { genlib, registerRecords } from './protocol/records/registerRecords';

const FRAME_RATE = 60;

const { LoginEntry } = login;

async function start(): Promise<void> {
  // From now on, lost files are retried automatically.
  document.querySelector('.slow-start button')?.remove();
  initBackButton();
  if (SIMULATES_PLATFORM) installPlatformSdk();
  setupEnvironment();
  if (SIMULATES_PLATFORM) simulatePlatform();
  registerRecords();
  setMainLoader(async () => {
    try {
      await importCode(() => import('./game/main'));
      if (!BootTaskUtils.getMainCls()) throw new Error('the script is empty');
    } catch (error) {
      showStartupFailure('main', error);
      throw error;
    }
  });
  const entry = new LoginEntry();
  // The host page can use either form of each name.
  Object.assign(globalThis, { LoginEntry, login, ui, genlib });
  Object.assign(globalThis, { _LoginEntry_: LoginEntry, _login_: login, _ui_: ui, _genlib_: genlib });
  if (SIMULATES_PLATFORM && new URLSearchParams(location.search).has('test')) installTestApi();
  // The engine waits for the resource list, which may fail to load.
  const engine = new AppCommandGroup();
  monitorStartup(engine, { getDetail: () => 'engine' });
  const main = (): void => {
    engine.success();
    entry.main();
  };
  EngineStarer.start(new Engine2DStarter(640, 1136, FRAME_RATE), { main }, (error) =>
    showStartupFailure('engine', error),
  );
}

// `index.html` has already shown a message if the browser is too old.
if (!document.querySelector('.has-message')) start().catch((error) => showStartupFailure('page', error));
