// The page's entry: what this deployment offers, then the engine, then the login.

import './base/olderPhones';
import { reportError } from './base/report';
import { addFirstFonts, setFontFamilies } from './engine/text/fonts';
import { tellBootFailure } from './login/bootWatch';
import { setupEnvironment } from './login/environment/environment';
import { LoginEntry } from './login/loginEntry';
import { setMainLoader } from './projectCore/config/bootTaskUtils';
import { Engine2DStarter, EngineStarer } from './projectCore/starter/engineStarer';
import { registerRecords } from './protocol/records/registerRecords';

const FRAME_RATE = 60;

async function loadFonts(): Promise<void> {
  const json = async (name: string): Promise<any> => (await fetch(`/res/font/${name}`)).json();
  const [first, slices] = await Promise.all([json('first.json'), json('slices.json')]);
  setFontFamilies(slices, '/res/font/');
  await addFirstFonts(first);
}

async function start(): Promise<void> {
  if (LOCAL_HOST) {
    const host = await import('./login/environment/developmentHost');
    host.installKit();
    setupEnvironment();
    host.installHost();
  } else setupEnvironment();
  registerRecords();
  setMainLoader(() => import('./game/main'));
  // Without the fonts texts are drawn in the device's own.
  Engine2DStarter.registerInitFunc((next) => {
    loadFonts()
      .catch((error) => reportError('fonts', error))
      .finally(next);
  }, 0);
  const entry = new LoginEntry();
  Object.assign(globalThis, { LoginEntry, _LoginEntry_: LoginEntry });
  if (LOCAL_HOST && new URLSearchParams(location.search).has('test')) {
    const { installTestHandle } = await import('./login/environment/testHandle');
    installTestHandle();
  }
  EngineStarer.start(new Engine2DStarter(640, 1136, FRAME_RATE), entry, (error) =>
    tellBootFailure('engine', error),
  );
}

// The page has told browsers that are too old.
if (!document.querySelector('.too-old')) start().catch((error) => tellBootFailure('page', error));
