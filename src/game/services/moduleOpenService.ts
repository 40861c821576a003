// Tracks which features the player has unlocked. The server stores their IDs in a few settings with limited length.

import type { FeatureIdOf } from '../../base/ids';
import { reportError } from '../../base/report';
import { ModuleOpenData, UnlockRequirement } from '../../data/featureData';
import { FeatureId } from '../../data/features';
import { gameState } from '../../data/gameState';
import type { FeatureRow } from '../../data/rows';
import { Settings } from '../../data/storedValues';
import { NetManager } from '../../framework/net/netManager';
import { OutMessage } from '../../framework/net/outMessage';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { GenProtoSendHelper } from '../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import type { ScreenArgs } from '../registry/screenArgs';
import type { ScreenName } from '../registry/screenTable';
import { getUserGenData, ServiceMgr, serviceOf } from '../registry/serviceMgr';
import { showToast } from '../utils/toasts';
import type { MedalService } from './growth/medalService';

/** IDs of the settings that store the unlocked features. */
const SAVE_ID_LIST = [50, 51, 52];
/** Features that are open only while their service has something to offer. */
const CONDITIONAL_FEATURES: readonly FeatureId[] = [
  FeatureId.FirstPay,
  FeatureId.LevelGift,
  FeatureId.WeeklyTarget,
  FeatureId.PushGift,
  FeatureId.GemGoblet,
  FeatureId.EntryReward,
  FeatureId.FashionBuy,
];

const requiresMainLevel = ({ conditions }: FeatureRow): boolean =>
  String(conditions).startsWith(`${UnlockRequirement.campaignLevel}:`);

/** A setting that stores the IDs of unlocked features. */
export class ModuleOpenSaveVO {
  /** IDs are added while the text is shorter than this limit, so it can become slightly longer. */
  static readonly SAVE_STR_LIMIT = 200;
  changed = false;
  readonly ids: FeatureId[];

  constructor(
    readonly key: number,
    isStillUnlocked: (id: FeatureId) => boolean = () => true,
  ) {
    const text = getUserGenData().get(Settings.byId(key));
    const ids = String(text).split(',').filter(Boolean).map(Number) as FeatureId[];
    this.ids = ids.filter(isStillUnlocked);
  }
  /** Adds an ID, unless the setting is full. */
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

/** Unlocks features when the player reaches a level, and announces them one after another. */
export class ModuleOpenService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    SHOW_MODULE_OPEN: null;
    MOE_NEW_MODULE_OPEN: { moduleIdList: FeatureId[] };
  };
  private _unlockedIdLists: ModuleOpenSaveVO[] = [];
  /** Features to announce in a dialog. */
  private readonly _announcements: FeatureId[] = [];
  /** Unlocked features that `MOE_NEW_MODULE_OPEN` reports after the announcements, including those without one. */
  private readonly _pendingIds: FeatureId[] = [];
  private _level = 0;

  override getModuleId(): FeatureId {
    return FeatureId.ModuleOpen;
  }
  protected override initOKEnd(): void {
    // Features lock again if the tables have moved them to a later level, because the server checks the tables.
    const isStillUnlocked = (id: FeatureId): boolean => {
      const row = ModuleOpenData.getInfoById(id);
      return !row || !requiresMainLevel(row) || this.isConditionMet(row);
    };
    this._unlockedIdLists = SAVE_ID_LIST.map((key) => new ModuleOpenSaveVO(key, isStillUnlocked));
    this.checkModuleOpen(/* notify */ false);
    this._level = this.getPlayerLevel();
    serviceOf('UserDataService').on('GUDE_userInfoUpdate', this.onUserInfoChanged, this);
    serviceOf('LevelService').on('MAIN_LEVEL_INFO_CHANGE', () => this.checkModuleOpen(), this);
  }

  private getPlayerLevel(): number {
    return serviceOf('UserDataService').userInfoData?.level ?? 0;
  }
  private onUserInfoChanged(): void {
    const level = this.getPlayerLevel();
    const previousLevel = this._level;
    this._level = level;
    // The first level is no change, because `initOKEnd` has already checked the features.
    if (previousLevel && level !== previousLevel) this.checkModuleOpen();
  }

  /** Returns the player's progress for a type of `UnlockRequirement`, or -1 for unknown types. */
  getConditionValue(type: number): number {
    if (type === UnlockRequirement.campaignLevel) return serviceOf('LevelService').getReachedLevel();
    // The medal service starts later, so it is missing at the first check.
    if (type === UnlockRequirement.medal)
      return ServiceMgr.me.getService<MedalService>(FeatureId.Medal)?.canUpLevel ?? -1;
    if (type === UnlockRequirement.playerLevel) return this.getPlayerLevel();
    return -1;
  }
  /** Returns whether the condition of a feature is met. The type -1 means no condition. */
  private isConditionMet({ conditions }: FeatureRow): boolean {
    const [type, value] = String(conditions).split(':');
    return type === '-1' || this.getConditionValue(Number(type)) >= Number(value);
  }
  /** Returns whether a condition is met. Conditions have the form "type:value", and are always met without a value. */
  checkCondEnough(text: string): boolean {
    const [type, value] = String(text).split(':').map(Number);
    return !value || value === -1 || this.getConditionValue(type) >= value;
  }

  /** Unlocks all features whose conditions are met. */
  checkModuleOpen(notify = true): void {
    const canPay = gameState.canPay();
    const openIds = new Set(this.openIds);
    // Features that sell something stay locked on platforms without payments.
    const newRows = ModuleOpenData.getAllModuleList().filter(
      (row) => (row.isRecharge === 0 || canPay) && !openIds.has(row.id) && this.isConditionMet(row),
    );
    if (newRows.length === 0) return;
    const ids = newRows.map(({ id }) => id);
    this.saveOpenModuleIds(ids);
    if (!notify) return;
    // `reward` is 0 for features without an announcement, and `param` is the path to the feature's button.
    const announcedRows = newRows.filter(({ reward, param }) => reward !== 0 && param !== '');
    // Features with different conditions aren't announced, because a player who gains many levels at once would see a
    // long series of dialogs.
    if (new Set(announcedRows.map(({ conditions }) => conditions)).size === 1) {
      this._pendingIds.push(...ids);
      this._announcements.push(...announcedRows.map(({ id }) => id));
      this.fire('SHOW_MODULE_OPEN');
    } else this.fire('MOE_NEW_MODULE_OPEN', { moduleIdList: ids });
  }

  private saveOpenModuleIds(ids: FeatureId[]): void {
    // The server limits the length of a setting, so the IDs are distributed over several lists.
    for (const id of ids) {
      if (!this._unlockedIdLists.some((list) => list.tryPushModuleId(id))) console.warn('扩充更多存储ID');
    }
    for (const list of this._unlockedIdLists) {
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
    return this._unlockedIdLists
      .flatMap(({ ids }) => ids)
      .filter((id) => canPay || !ModuleOpenData.getInfoById(id)?.isRecharge);
  }
  /** Feature to announce next, or -1. */
  get popupId(): FeatureId | -1 {
    return this._announcements[0] ?? -1;
  }
  get needPopup(): boolean {
    return this._announcements.length > 0;
  }
  /** Called after an announcement was closed. Opens its feature, and those unlocked with it. */
  dispatchModuleOpen(): void {
    this._announcements.shift();
    // Features from the next announced one on stay pending.
    const count = this.needPopup ? this._pendingIds.indexOf(this._announcements[0]) : this._pendingIds.length;
    this.fire('MOE_NEW_MODULE_OPEN', { moduleIdList: this._pendingIds.splice(0, count) });
    if (this.needPopup) this.fire('SHOW_MODULE_OPEN');
  }
  /** Returns whether an unlocked feature still waits for its announcement. */
  checkOnWaitOpen(id: FeatureId): boolean {
    return this._pendingIds.includes(id);
  }

  /**
   * Returns whether a feature is unlocked and has something to offer. `showTip` tells the player how to unlock it.
   */
  tryModuleOpen(id: FeatureId, showTip = false): boolean {
    const row = ModuleOpenData.getInfoById(id);
    if (!row) {
      console.warn(`功能开启表配置缺失：${id}`);
      return this.checkSpecialModuleOpen(id);
    }
    const isSaved = this._unlockedIdLists.some(({ ids }) => ids.includes(row.id));
    const isOpen = isSaved && (!row.isRecharge || gameState.canPay());
    if (!isOpen && showTip) this.triggerModuleOpenTip(id);
    // Features with nothing to offer need no toast, because their buttons are hidden.
    return isOpen && this.checkSpecialModuleOpen(id);
  }
  /** Returns false for features in `CONDITIONAL_FEATURES` that have nothing to offer. */
  checkSpecialModuleOpen(id: FeatureId): boolean {
    if (!CONDITIONAL_FEATURES.includes(id)) return true;
    const service = ServiceMgr.me.getService<ServiceBase & { canOpenModule(): boolean }>(id);
    return Boolean(service?.canOpenModule());
  }
  triggerModuleOpenTip(id: FeatureId): void {
    const row = ModuleOpenData.getInfoById(id);
    const needsLevel = row && requiresMainLevel(row) && !this.isConditionMet(row);
    // `show` names the required level. Other features are "coming soon".
    showToast(needsLevel ? row.show : '敬请期待');
  }
  /** Returns whether screens show the feature. It can still be locked. */
  isShowEntry(id: FeatureId): boolean {
    const row = ModuleOpenData.getInfoById(id);
    if (!row) console.warn(`功能开启表配置缺失：${id}`);
    return row?.isShow !== 0;
  }

  // All below is unused so far, meant for features that the server must initialize before they first open.
  checkModuleOpenInited(id: FeatureId, callback: () => void): void {
    const message = OutMessage.fromPool().formatForLogicMessage('1_12');
    message.writeInt(id);
    NetManager.instance.send(message, (reply) => {
      if (reply.readInt() === 0) callback();
      else console.log(`该${id}功能已初始化`);
    });
  }
}

export function isFeatureUnlocked(id: FeatureId): boolean {
  return serviceOf('ModuleOpenService').tryModuleOpen(id);
}
/** Returns whether the player can open a feature. Shows how to unlock it if it is locked. */
export function isUnlockedOrShowToast(id: FeatureId): boolean {
  return serviceOf('ModuleOpenService').tryModuleOpen(id, /* showTip */ true);
}
/** Opens a feature if it is unlocked, otherwise shows how to unlock it. */
export function openFeature<Name extends ScreenName>(id: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): void {
  if (isUnlockedOrShowToast(id)) GameModuleMgr.me.openModule(id, ...data);
}
