// Code that the lobby doesn't need to open: battles and most screens.

import { runBattle } from '../../battle/mode/runBattle';
import { setBattleSettings } from '../../battle/model/infoModel';
import { setClientVersion } from '../../battle/model/recordModel';
import { AppEnvironment } from '../../projectCore/starter/environment';
import { registerModeFactory } from '../battle/modes';
import { moduleClasses } from '../module/moduleClasses';
import { serviceOf } from '../registry/serviceMgr';
import { BattleReplayService } from '../services/battle/battleReplayService';
import { RegisterModule } from './registerModule';

export function addDeferredModules(): void {
  registerModeFactory();
  setBattleSettings(() => serviceOf('SettingService'));
  setClientVersion(() => AppEnvironment.getGameVersion());
  BattleReplayService.runHeadless = runBattle;
  RegisterModule.me.addScreens(moduleClasses);
}
