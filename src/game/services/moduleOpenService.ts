// Service 4: which features the player has unlocked.

import type { FeatureId, FeatureIdOf } from '../../base/ids';
import { reportError } from '../../base/report';
import { Settings } from '../../data/cells';
import { ModuleOpenData, OpenNeed } from '../../data/featureData';
import { ModuleId } from '../../data/features';
import { gameState } from '../../data/gameState';
import type { ModuleOpenSettingRow } from '../../data/rows';
import { NetManager } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import { GenProtoSendHelper } from '../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import type { ScreenName } from '../framework/moduleTable';
import type { ScreenArgs } from '../framework/openedWith';
import { getUserGenData, ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { showTip } from '../utils/tips';
import type { MedalService } from './growth/medalService';

const SAVE_ID_LIST = [50, 51, 52];
/** Features that are open only while their own service has something to offer. */
const CONDITIONAL_FEATURES: readonly FeatureId[] = [
  ModuleId.FirstPay,
  ModuleId.LevelGift,
  ModuleId.WeeklyTarget,
  ModuleId.PushGift,
  ModuleId.GemGoblet,
  ModuleId.EntryReward,
  ModuleId.FashionBuy,
];

/** One of the lists in which the ids of unlocked features are stored. */
export class ModuleOpenSaveVO {
  static readonly SAVE_STR_LIMIT = 200;
  changed = false;
  readonly ids: FeatureId[];

  constructor(
    readonly key: number,
    stays: (id: FeatureId) => boolean = () => true,
  ) {
    const text = getUserGenData().get(Settings.at(key));
    const ids = String(text).split(',').filter(Boolean).map(Number) as FeatureId[];
    this.ids = ids.filter(stays);
  }
  tryPushModuleId(id: FeatureId): boolean {
    if (this.idJoin2String().length >= ModuleOpenSaveVO.SAVE_STR_LIMIT) return false;
    this.ids.push(id);
    this.changed = true;
    return true;
  }
  idJoin2String(): string {
    return this.ids.join(',');
  }
}

export class ModuleOpenService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & {
    SHOW_MODULE_OPEN: null;
    MOE_NEW_MODULE_OPEN: { moduleIdList: FeatureId[] };
  };
  private _saves: ModuleOpenSaveVO[] = [];
  /**
   * Features that are announced one after another. What was unlocked with them, in `_waiting`, opens after its
   * announcement.
   */
  private readonly _popups: FeatureId[] = [];
  private readonly _waiting: FeatureId[] = [];
  private _level = 0;

  override getModuleId(): FeatureId {
    return ModuleId.ModuleOpen;
  }
  protected override initOKEnd(): void {
    // A feature closes again if the tables have moved it to a later level since: the server goes by the tables.
    const stays = (id: FeatureId): boolean => {
      const row = ModuleOpenData.getInfoById(id);
      return !row || !String(row.conditions).startsWith('1:') || this.isMet(row);
    };
    this._saves = SAVE_ID_LIST.map((key) => new ModuleOpenSaveVO(key, stays));
    this.checkModuleOpen(false);
    this._level = this.playerLevel();
    serviceOf('UserDataService').on('GUDE_userInfoUpdate', this.onUserInfo, this);
    serviceOf('LevelService').on('MAIN_LEVEL_INFO_CHANGE', () => this.checkModuleOpen(), this);
  }

  private playerLevel(): number {
    return serviceOf('UserDataService').userInfoData?.level ?? 0;
  }
  private onUserInfo(): void {
    const level = this.playerLevel();
    const known = this._level;
    this._level = level;
    if (known && level !== known) this.checkModuleOpen();
  }

  /** How far the player has come in what features ask for. `type` is one of `OpenNeed`. */
  getConditionValue(type: number): number {
    if (type === OpenNeed.mainLevel) return serviceOf('LevelService').getCurrLevel();
    // The medals' service starts later, so it is missing when all features are looked at for the first time.
    if (type === OpenNeed.medal)
      return ServiceMgr.me.getService<MedalService>(ModuleId.Medal)?.canUpLevel ?? -1;
    if (type === OpenNeed.playerLevel) return this.playerLevel();
    return -1;
  }
  private isMet({ conditions }: ModuleOpenSettingRow): boolean {
    const [type, value] = String(conditions).split(':');
    return type === '-1' || this.getConditionValue(Number(type)) >= Number(value);
  }
  /** Whether a condition is met. It is written "type:value"; without a value it is always met. */
  checkCondEnough(text: string): boolean {
    const [type, value] = String(text).split(':').map(Number);
    return !value || value === -1 || this.getConditionValue(type) >= value;
  }

  checkModuleOpen(notify = true): void {
    const canPay = gameState.canPay();
    const open = new Set(this.openIds);
    const fresh = ModuleOpenData.getAllModuleList().filter(
      (row) => !(row.isRecharge !== 0 && !canPay) && !open.has(row.id) && this.isMet(row),
    );
    if (fresh.length === 0) return;
    const ids = fresh.map(({ id }) => id);
    this.saveOpenModuleIds(ids);
    if (!notify) return;
    const popups = fresh.filter(({ reward, param }) => reward !== 0 && param !== '');
    // Features are announced only if all had the same condition: a player who is many levels further at once would see
    // a long row of announcements.
    if (new Set(popups.map(({ conditions }) => conditions)).size === 1) {
      this._waiting.push(...ids);
      this._popups.push(...popups.map(({ id }) => id));
      this.fire('SHOW_MODULE_OPEN');
    } else this.fire('MOE_NEW_MODULE_OPEN', { moduleIdList: ids });
  }

  private saveOpenModuleIds(ids: FeatureId[]): void {
    for (const id of ids) {
      if (!this._saves.some((list) => list.tryPushModuleId(id))) console.warn('扩充更多存储ID');
    }
    for (const list of this._saves) {
      if (!list.changed) continue;
      list.changed = false;
      const text = list.idJoin2String();
      GenProtoSendHelper.instance.GenUserChangeSettingItem(list.key, text, ({ result }) => {
        if (result !== 0)
          reportError(`saveOpenModuleIds error code${result}, saveId=${list.key}, value=${text}`);
      });
    }
  }

  get openIds(): FeatureId[] {
    const canPay = gameState.canPay();
    return this._saves
      .flatMap(({ ids }) => ids)
      .filter((id) => canPay || !ModuleOpenData.getInfoById(id)?.isRecharge);
  }
  get popupId(): FeatureId | -1 {
    return this._popups[0] ?? -1;
  }
  get needPopup(): boolean {
    return this._popups.length > 0;
  }
  /** Called when an announcement has been seen: its feature opens, and those that came with it. */
  dispatchModuleOpen(): void {
    this._popups.shift();
    const upTo = this.needPopup ? this._waiting.indexOf(this._popups[0]) : this._waiting.length;
    this.fire('MOE_NEW_MODULE_OPEN', { moduleIdList: this._waiting.splice(0, upTo) });
    if (this.needPopup) this.fire('SHOW_MODULE_OPEN');
  }
  checkOnWaitOpen(id: FeatureId): boolean {
    return this._waiting.includes(id);
  }

  tryModuleOpen(id: FeatureId, showTip = false): boolean {
    const row = ModuleOpenData.getInfoById(id);
    if (!row) {
      console.warn(`功能开启表配置缺失：${id}`);
      return this.checkSpecialModuleOpen(id);
    }
    const isSaved = this._saves.some(({ ids }) => ids.includes(row.id));
    const open = isSaved && (!row.isRecharge || gameState.canPay());
    if (!open && showTip) this.triggerModuleOpenTip(id);
    return open && this.checkSpecialModuleOpen(id);
  }
  checkSpecialModuleOpen(id: FeatureId): boolean {
    return !CONDITIONAL_FEATURES.includes(id) || Boolean(ServiceMgr.me.getService(id)?.canOpenModule?.());
  }
  triggerModuleOpenTip(id: FeatureId): void {
    const row = ModuleOpenData.getInfoById(id);
    // The tip names a level only when the level is what is missing.
    const waits = row && String(row.conditions).startsWith('1:') && !this.isMet(row);
    showTip(waits ? row.show : '敬请期待');
  }
  isShowEntry(id: FeatureId): boolean {
    const row = ModuleOpenData.getInfoById(id);
    if (!row) console.warn(`功能开启表配置缺失：${id}`);
    return row?.isShow !== 0;
  }

  // Unused so far: for features that the server must prepare before they open for the first time.
  checkModuleOpenInited(id: FeatureId, callback: () => void): void {
    const message = OutMessage.fromPool().formatForLogicMessage('1_12');
    message.writeInt(id);
    NetManager.instance.send(message, (reply) => {
      if (reply.readInt() === 0) callback();
      else console.log(`该${id}功能已初始化`);
    });
  }
}

/** Whether the player may enter a feature. With `showTip` he is told why not. */
export function isModuleOpen(id: FeatureId, showTip = false): boolean {
  return serviceOf('ModuleOpenService').tryModuleOpen(id, showTip);
}
/** Opens a feature if the player has unlocked it, else tells him why not. */
export function enterModule<Name extends ScreenName>(id: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): void {
  if (isModuleOpen(id, true)) GameModuleMgr.me.openModule(id, ...data);
}
