// The page's entry: what this deployment offers, then the engine, then the login.

import './base/olderPhones';
import { tellBootFailure } from './login/bootWatch';
import { installHost, installKit } from './login/environment/developmentHost';
import { setupEnvironment } from './login/environment/environment';
import { LoginEntry } from './login/loginEntry';
import { setMainLoader } from './projectCore/config/bootTaskUtils';
import { Engine2DStarter, EngineStarer } from './projectCore/starter/engineStarer';
import { registerRecords } from './protocol/records/registerRecords';

const FRAME_RATE = 60;

async function start(): Promise<void> {
  if (LOCAL_HOST) installKit();
  setupEnvironment();
  if (LOCAL_HOST) installHost();
  registerRecords();
  setMainLoader(() => import('./game/main'));
  const entry = new LoginEntry();
  Object.assign(globalThis, { LoginEntry, _LoginEntry_: LoginEntry });
  if (LOCAL_HOST && new URLSearchParams(location.search).has('test'))
    void import('./login/environment/testHandle').then(({ installTestHandle }) => installTestHandle());
  EngineStarer.start(new Engine2DStarter(640, 1136, FRAME_RATE), entry, (error) =>
    tellBootFailure('engine', error),
  );
}

// The page has told browsers that are too old.
if (!document.querySelector('.told')) start().catch((error) => tellBootFailure('page', error));
