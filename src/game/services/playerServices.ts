// Small services of the player's everyday state: guide, stamina, settings, and popups that show something.

import { BonusWrapper } from '../../base/bonus';
import { DateUtil } from '../../base/dateUtil';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { CellType, FeatureId } from '../../base/ids';
import { reportError } from '../../base/report';
import { ServiceBase } from '../../framework/services/serviceBase';
import { GenSettingService } from '../../genlib/services/setting/genSettingService';
import { MusicConst } from '../../login/utils/musicConst';
import { GenProtoSendHelper, ProtoSendHelper } from '../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { PrivilegeCardData } from '../data/activityData';
import { Global, Settings, Stamina } from '../data/cells';
import { BuyStaminaData, StrategyData } from '../data/featureData';
import { ModuleId } from '../data/features';
import type { GuideEvent } from '../data/rows';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { getGlobalGenData, getUserGenData, ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { answer } from './featureService';
import { MaterialType } from './materialServices';
import type { DataChange } from './userDataService';

/** Which steps of the guide show what, by their kind. */
export const hasNull = 0;
export const hasDialog = [1, 3, 4];
export const hasFinger = [2, 3, 4];
export const hasLight = [2, 3, 4];
export const hasPlot = [5];

export class GuideService extends ServiceBaseWithReconnect {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & Record<GuideEvent, null>;
  /** Sent, and not yet answered: the next change builds on it. */
  private _sent: string | null = null;

  override getModuleId(): FeatureId {
    return ModuleId.Guide;
  }
  getGuideSetting(): string {
    return getUserGenData().read(Settings.guide);
  }
  getGuideReportId(): number {
    return getGlobalGenData(Global.guideStep);
  }
  getGuideStep(guideId: number): number {
    const entry = this.entries().find(([id]) => id === guideId);
    return entry ? entry[1] : -1;
  }
  /** Without a step the group is forgotten. */
  setGuideStep(
    guideId: number,
    step: number | null,
    callback: ((result: number) => void) | null = null,
  ): void {
    const entries = this.entries();
    const own = entries.find(([id]) => id === guideId);
    if (own) own[1] = step as number;
    else entries.push([guideId, step as number]);
    const text = entries
      .filter(([id, at]) => id !== null && at !== null && at !== undefined && Number.isFinite(at))
      .map((entry) => entry.join(':'))
      .join('#');
    this.send('setGuideStep error ', text, callback);
  }
  setGuideStepGm(text: string): void {
    this.send('setGuideStepGm error ', text, null);
  }
  /** Tells the server the highest step that was reached. */
  report(stepId: number): void {
    if (stepId <= this.getGuideReportId()) return;
    console.log(`上报引导步骤：${stepId}`);
    ProtoSendHelper.instance.GuideFinish(stepId, answer('GuideFinish error '));
  }

  private entries(): [number, number][] {
    return (this._sent ?? this.getGuideSetting())
      .split('#')
      .filter(Boolean)
      .map((entry) => entry.split(':').map(Number) as [number, number]);
  }
  private send(failure: string, text: string, callback: ((result: number) => void) | null): void {
    this._sent = text;
    GenProtoSendHelper.instance.GenUserChangeSettingItem(Settings.guide.id, text, ({ result }) => {
      if (this._sent === text) this._sent = null;
      if (result !== 0) reportError(`${failure}${result}`);
      callback?.(result);
    });
  }
}

const STAMINA = 12;
const BY_AD = 1;
const CHECK_MS = 5000;
const LATE_MS = 1000;

export class BuyStaminaService extends ServiceBaseWithReconnect implements IFrameListener {
  declare readonly fires: ServiceBaseWithReconnect['fires'] & { ON_ENERGY_RECOVER: null };
  override getModuleId(): FeatureId {
    return ModuleId.BuyStamina;
  }
  getGenDataType(): CellType {
    return Stamina.type;
  }
  override handleReconnect(): void {}
  protected override initOKEnd(): void {
    EnterFrameDispatcher.instance.addTimeListener(this, CHECK_MS);
    serviceOf('BasicItemService').on('ME_MATERIAL_UPDATE', this.onMaterials, this);
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', this.onData, this);
    serviceOf('PrivilegeCardService').on('MONTHLY_CARD_BUY_SUCCESS', this.energyCheckAndRecover, this);
    this.energyCheckAndRecover();
  }
  onEnterFrame(): void {
    this.energyCheckAndRecover();
  }
  private onMaterials(event: { data: { materialType: number; materialId: number }[] }): void {
    const stamina = event.data.some(
      (each) => each.materialType === MaterialType.ITEM && each.materialId === STAMINA,
    );
    if (stamina) this.energyCheckAndRecover();
  }
  private onData(event: { data: DataChange }): void {
    if (event.data.type === Stamina.type && event.data.id === Stamina.recoverTime.id)
      this.fire('ON_ENERGY_RECOVER');
  }

  private get cfg() {
    return BuyStaminaData.basicCfg;
  }
  get lastRecoverTime(): number {
    return getUserGenData().read(Stamina.recoverTime);
  }
  get nextRecoverTime(): number {
    const unit = this.cfg.timeUnit === 1 ? 1000 : this.cfg.timeUnit === 2 ? 60_000 : 3_600_000;
    return this.lastRecoverTime + this.cfg.restoreTime * unit + LATE_MS;
  }
  get physicalMaxValue(): number {
    const more = serviceOf('PrivilegeCardService').checkCardActived(1)
      ? PrivilegeCardData.extraConfig.monthlyCardPrivilege1
      : 0;
    return this.cfg.staminaToplimit + more;
  }
  energyCheckAndRecover(): void {
    const count = ServiceMgr.me.getMaterialCount(MaterialType.ITEM, STAMINA);
    if (this.nextRecoverTime > DateUtil.getServerTimeInMs() || count >= this.physicalMaxValue) return;
    ProtoSendHelper.instance.EnergyCheckAndRecover();
  }

  /** Kind 1: by watching a video, 0: with money. */
  reqEnergyBuyReward(kind: number, callback: (reward: BonusWrapper | null) => void): void {
    ProtoSendHelper.instance.EnergyBuyReward(
      kind,
      answer('buyEnergy fail!', ({ reward }) => callback(BonusWrapper.parseFromString(reward))),
    );
  }
  getEnergBuyCount(kind: number): number {
    return getUserGenData().read(kind === BY_AD ? Stamina.byAd : Stamina.byPurchase);
  }
  getMaxBuyCount(kind: number): number {
    return kind === BY_AD ? this.cfg.advertisementToplimit : this.cfg.purchaseToplimit;
  }
  getBuyReward(kind: number): string {
    return kind === BY_AD ? this.cfg.advertisementRestore : this.cfg.purchaseRestore;
  }
  getPriceBuyCost(): string {
    return this.cfg.purchasePrice;
  }
}

export interface BasicSettings {
  /** 0: 60 frames a second, 1: 30. */
  fps: number;
  sound: number;
  music: number;
  switchMusic: number;
  switchSound: number;
}
const BASIC_KEY = 1;
const DEFAULTS: BasicSettings = { fps: 0, sound: 50, music: 50, switchMusic: 1, switchSound: 1 };

export class SettingService extends GenSettingService {
  override getModuleId(): FeatureId {
    return ModuleId.Setting;
  }
  getGenDataType(): CellType {
    return Settings.type;
  }
  override afterInit(): void {
    const stored = this.getBasicCfg();
    const complete = { ...DEFAULTS, ...stored };
    if (Object.keys(complete).some((key) => !(key in stored))) this.updateSetting(BASIC_KEY, complete);
    this.applyFps(complete.fps);
    MusicConst.musicVolume = complete.music / 100;
    MusicConst.soundVolume = complete.sound / 100;
    MusicConst.isMusicClosed = complete.switchMusic === 0;
    MusicConst.isSoundClosed = complete.switchSound === 0;
  }
  getBasicCfg(): BasicSettings {
    return this.getOrDefault(BASIC_KEY, {} as BasicSettings);
  }

  private store(change: Partial<BasicSettings>): void {
    this.updateSetting(BASIC_KEY, { ...this.getBasicCfg(), ...change });
  }
  private applyFps(value: number): void {
    if (value === 0 || value === 1) EnterFrameDispatcher.instance.frameRate = value === 0 ? 60 : 30;
  }
  updateFps(fps: number): void {
    this.applyFps(fps);
    this.store({ fps });
  }
  updateMusicVolume(value: number): void {
    MusicConst.musicVolume = value / 100;
    this.store({ music: Math.floor(value) });
  }
  updateSoundVolume(value: number): void {
    MusicConst.soundVolume = value / 100;
    this.store({ sound: Math.floor(value) });
  }
  updateMusicSwitch(switchMusic: number): void {
    MusicConst.isMusicClosed = switchMusic === 0;
    MusicConst.musicVolume = (this.getBasicCfg().music * switchMusic) / 100;
    this.store({ switchMusic });
  }
  updateSoundSwitch(switchSound: number): void {
    MusicConst.isSoundClosed = switchSound === 0;
    MusicConst.soundVolume = (this.getBasicCfg().sound * switchSound) / 100;
    this.store({ switchSound });
  }
}

/** Opens a popup, or tells the open one what to show now. */
function showIn(id: FeatureId, data: unknown, tell: () => void): void {
  if (GameModuleMgr.me.isOpen(id)) tell();
  else GameModuleMgr.me.openModule(id, data);
}

export class PreviewAwardService extends ServiceBase {
  declare readonly fires: ServiceBase['fires'] & { INFO_CHANGE: any };
  override getModuleId(): FeatureId {
    return ModuleId.PreviewAward;
  }
  showAward(data: unknown): void {
    showIn(this.getModuleId(), data, () => this.fire('INFO_CHANGE', data));
  }
}
export class PropInformationService extends ServiceBase {
  declare readonly fires: ServiceBase['fires'] & { PropInformation_INFO_CHANGE: any };
  override getModuleId(): FeatureId {
    return ModuleId.PropInformation;
  }
  showProp(data: unknown): void {
    showIn(this.getModuleId(), data, () => this.fire('PropInformation_INFO_CHANGE', data));
  }
}
export class ProtocolService extends ServiceBase {
  override getModuleId(): FeatureId {
    return ModuleId.Protocol;
  }
  initProtocol(callback: () => void): void {
    callback();
  }
}

/** After a lost battle the player gets advice, now and then. */
export class StrategyService extends ServiceBaseWithReconnect {
  private _lost = false;
  private _lastTime = 0;

  override getModuleId(): FeatureId {
    return ModuleId.Strategy;
  }
  protected override initOKEnd(): void {
    serviceOf('BattleEventService').on(
      'BE_AFTER_END_BATTLE_EVENT',
      (event) => {
        if (event.data?.isWin !== false) return;
        this._lost = true;
        console.log('StrategyService ===> 战斗失败');
      },
      this,
    );
  }
  /** Reading it uses the advice up. */
  get needPopup(): boolean {
    const now = DateUtil.getServerTimeInMs();
    if (!this._lost || now - this._lastTime <= StrategyData.strategyBasicCfg.time * 1000) return false;
    this._lost = false;
    this._lastTime = now;
    return true;
  }
}
