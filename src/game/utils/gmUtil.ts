// What developers can call in the browser's console of a game on their own machine.

import { ModuleId } from '../../data/features';
import { ServiceMgr } from '../framework/serviceMgr';
import type { ServiceNamed } from '../framework/serviceNames';
import { MemoryUtil } from './memoryUtil';

const battles = () => ServiceMgr.me.getService<ServiceNamed<'BattleEventService'>>(ModuleId.BattleEvent);
let isInit = false;

export const GMUtil = {
  init(): void {
    if (isInit) return;
    isInit = true;
    MemoryUtil.register([
      { name: 'FGUIAssets', url: 'res/ui/skin' },
      { name: 'FGUIBgAssets', url: 'res/fguibg' },
      { name: 'BattleAssets', url: 'res/battle/role' },
      { name: 'AnimationAssets', url: 'res/ani' },
    ]);
  },
  /**
   * Saves a part of the battle on the screen as a file. 0: its frames and notes, for comparing; 1: its start; 2: its
   * result.
   */
  battleWriteLog(type: 0 | 1 | 2): void {
    battles()?.writeLog(type);
  },
  battleChangeSpeed(scale: number): void {
    battles()?.changeSpeed(scale);
  },
  /** Writes how much memory the loaded files take, with `flag` for each of them. */
  memory(flag = true): void {
    GMUtil.init();
    MemoryUtil.memory(flag);
  },
};
