// The page's entry: what this deployment offers, then the engine, then the login.

import './base/olderPhones';
import { tellBootFailure } from './login/bootWatch';
import { setupEnvironment } from './login/environment/environment';
import { LoginEntry } from './login/loginEntry';
import { setMainLoader } from './projectCore/config/bootTaskUtils';
import { Engine2DStarter, EngineStarer } from './projectCore/starter/engineStarer';
import { registerRecords } from './protocol/records/registerRecords';

const FRAME_RATE = 60;

async function start(): Promise<void> {
  // The title's files are nearly here: those of the lobby follow them.
  const next = document.querySelector('template');
  if (next) document.head.append(next.content);
  if (LOCAL_HOST) {
    const host = await import('./login/environment/developmentHost');
    host.installKit();
    setupEnvironment();
    host.installHost();
  } else setupEnvironment();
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
if (!document.querySelector('.too-old')) start().catch((error) => tellBootFailure('page', error));
