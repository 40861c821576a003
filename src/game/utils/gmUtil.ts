import { FeatureId } from '../../data/features';
import { ServiceMgr } from '../registry/serviceMgr';
import type { ServiceNamed } from '../registry/serviceNames';
import { MemoryUtil } from './memoryUtil';

const findBattleService = () =>
  ServiceMgr.me.getService<ServiceNamed<'BattleEventService'>>(FeatureId.BattleEvent);
let isInitialized = false;

/** Functions for the browser console, only available in local development. */
export const GMUtil = {
  init(): void {
    if (isInitialized) return;
    isInitialized = true;
    MemoryUtil.register([
      { name: 'FGUIAssets', url: 'res/ui/skin' },
      { name: 'FGUIBgAssets', url: 'res/fguibg' },
      { name: 'BattleAssets', url: 'res/battle/role' },
      { name: 'AnimationAssets', url: 'res/ani' },
    ]);
  },
  /** Saves data of the current battle as a file. 0: frames and logs, for comparisons; 1: initial state; 2: result. */
  battleWriteLog(type: 0 | 1 | 2): void {
    findBattleService()?.writeLog(type);
  },
  battleChangeSpeed(scale: number): void {
    findBattleService()?.changeSpeed(scale);
  },
  /** Prints the memory usage of loaded files. `flag` also lists each file. */
  memory(flag = true): void {
    GMUtil.init();
    MemoryUtil.memory(flag);
  },
};
