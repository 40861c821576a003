import { type BonusItem, BonusWrapper } from '../../../base/bonus';
import { SERVER_ERROR } from '../../../base/socketFrames';
import { BattleRogueData } from '../../../data/cardData';
import { ModeType } from '../../../data/modeType';
import { PlatformPack } from '../../../data/products';
import type { CardRow } from '../../../data/rows';
import { ActivityData } from '../../../data/shopData';
import { rowsOf } from '../../../data/tables';
import { DefaultPanelOpenEffectDecorator } from '../../../framework/panels/panelDecorators';
import { PanelManager } from '../../../framework/panels/panelManager';
import { MusicConst } from '../../../framework/sounds/musicConst';
import type { SoundChannel } from '../../../framework/sounds/soundManager';
import { PlatformEventUtills } from '../../../projectCore/platform/platformEvents';
import { B_BattleRoguelikeItem } from '../../battle/hud/offer';
import {
  type CareerCards,
  CareerCardsCntlr,
  DamageItemCntlr,
  type DamageStat,
  getDamageStats,
} from '../../battle/hud/statistics';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { CC_ItemB } from '../../comp/common/items';
import { registerComponents, withCntlr } from '../../comp/componentCntlr';
import { createNonVirtualList } from '../../comp/virtualList';
import { GameCntlr } from '../../registry/gameCntlr';
import { serviceOf } from '../../registry/serviceMgr';
import type { LevelService } from '../../services/battle/levelService';
import { showAward } from '../../services/featureService';
import {
  BattleResultBinder,
  BattleResultHurtItem,
  BattleResultMain,
  BattleResultSkillItem,
} from '../../ui/BattleResult';
import type { C_ItemB } from '../../ui/Common';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';
import { formatBattleTime } from '../../utils/timers';
import { showToast } from '../../utils/toasts';

/** Rows with the same controllers as in the statistics of a running battle. */
class B_BattleResultHurtItem extends withCntlr(BattleResultHurtItem, DamageItemCntlr) {}
class B_BattleResultSkillItem extends withCntlr(BattleResultSkillItem, CareerCardsCntlr) {}

export interface BattleResultData {
  /** Mode of the battle. */
  type: number;
  rewards: BonusWrapper;
  /** Duration of the battle, in ms. */
  endTime: number;
  /** Remaining hit points of the house, in percent. */
  houseHpPer: number;
  win: boolean;
  /** Called to leave the battle. */
  callback: () => void;
  star: number;
  /** IDs of the picked cards, by career. */
  rogueJobSkillCards: Record<string, number[]> | undefined;
  /** Statistics by role ID and kind, such as `DAMAGE_KIND`. */
  record: Record<string, Record<number, number>>;
  /** True if the page was reloaded after the ad for the doubled reward. */
  isDoubled?: boolean;
}
/** Kind of the damage in `BattleResultData.record`. */
const DAMAGE_KIND = 0;
/** The platform is notified when the player wins this level. */
const REPORTED_LEVEL = 2;

/** Shows the result of a battle: rewards, damage statistics and picked cards. */
export class BattleResultCntlr extends GameCntlr<BattleResultMain> {
  private _result!: BattleResultData;
  private _rewardList!: CL_ListComp<BonusItem, C_ItemB>;
  private _damageList!: CL_ListComp<DamageStat, B_BattleResultHurtItem>;
  private _skillList!: CL_ListComp<CareerCards, B_BattleResultSkillItem>;
  /** Card that is shown over the dialog (`gu_rogue`) after a click on its icon. */
  private _card!: B_BattleRoguelikeItem;
  private _titleAnimation: AnimAvatarWrapper | null = null;
  private _resultSound: SoundChannel | null = null;
  /** Disables the button for the ad. Reset if the server refuses the reward. */
  private _hasWatchedAd = false;

  constructor() {
    super(BattleResultMain);
    // The result is shown nowhere else, so it stays open like an announcement if the connection is lost.
    this._view.isAnnouncement = true;
  }
  protected override onAddDecorators(): void {
    this.removeDecorator(DefaultPanelOpenEffectDecorator);
  }
  protected override externNeedClose(): boolean {
    return false; // Ignores clicks outside the screen.
  }
  protected override onBindGCompents(): void {
    BattleResultBinder.bindAll();
    registerComponents(B_BattleResultSkillItem, B_BattleResultHurtItem);
  }
  private get levelService(): LevelService {
    return serviceOf('LevelService');
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    this.createLists();
    this.createCardOverlay();
    ui.ctrl.selectedState = 'rewards';
    ui.btn_yes.onClick(() => this.onConfirm());
    ui.btn_doub.onClick(() => this.doubleReward());
    ui.btn_hurt.onClick(() => this.toggleTab('damage'));
    ui.btn_skill.onClick(() => this.toggleTab('skills'));
    ui.btn_share.onClick(this.onShare, this);
  }
  private createLists(): void {
    const { ui } = this;
    const showReward = (item: BonusItem, cell: C_ItemB): void => CC_ItemB.of(cell).setBonusItem(item);
    this._rewardList = createNonVirtualList(ui.list_reward, showReward);
    this._damageList = createNonVirtualList(ui.list_hurt, B_BattleResultHurtItem);
    this._skillList = createNonVirtualList(
      ui.list_skill,
      (row: CareerCards, { cntlr }: B_BattleResultSkillItem) => {
        cntlr.rogueClick = (card: CardRow) => this.showCard(card);
        cntlr.refresh(row);
      },
    );
    const shareReward = ActivityData.getActCfgById(PlatformPack.battleShare)?.reward;
    const shareItems = BonusWrapper.parseOrEmpty(shareReward).getAllBonuses();
    createNonVirtualList(ui.list_shareReward, showReward).refresh(shareItems);
  }
  private createCardOverlay(): void {
    const { ui } = this;
    this._card = B_BattleRoguelikeItem.createInstance()!;
    ui.rogue.addChild(this._card);
    this._card.constraints.add(ui.rogue, ['center-center', 'middle-middle']);
    this._card.setXY(
      Math.floor((ui.rogue.width - this._card.width) / 2),
      Math.floor((ui.rogue.height - this._card.height) / 2),
    );
    ui.gu_rogue.visible = false;
    PanelManager.instance.addOverlay(ui.rogue.node, () => {
      ui.gu_rogue.visible = false;
    });
  }

  /** Shares the video that the platform has recorded during the battle. */
  private onShare(): void {
    const { recorderPath } = PlatformUtils;
    if (!recorderPath) {
      showToast('暂无视频可以分享');
      return;
    }
    PlatformUtils.recorderShare(recorderPath);
    this.ui.gp_share.visible = false;
  }

  /** Called each time the dialog opens, also if it is already open. */
  refresh(data: BattleResultData): void {
    const { ui } = this;
    this._result = data;
    ui.cntrl_mode.selectedState = data.type === ModeType.tower ? '10' : '1'; // The states are named by mode.
    ui.comp_bg.cntlr_type.selectedState = data.win ? 'victory' : 'defeat';
    ui.comp_bg.cntlr_reward.selectedState = 'rewards';
    this._hasWatchedAd = false;
    this.refreshDouble();
    this.playTitle(data.win ? 'shengli' : 'shibai');
    this._resultSound = MusicConst.playSound(MusicConst.getMusicPath(data.win ? 'victory' : 'failfare'));
    ui.txt_time.text = formatBattleTime(data.endTime);
    ui.txt_hp.text = `${data.houseHpPer}%`;
    ui.comp_star.cntlr_num.selectedIndex = data.star;
    ui.gp_share.visible = false;
    this._rewardList.refresh(data.rewards.getAllBonuses());
    this.showStatistics(data);
    if (data.isDoubled) this.claimDouble(ui, data);
    if (data.win && this.levelId === REPORTED_LEVEL) PlatformEventUtills.postDouyinEventImportance();
  }
  /** Lists the picked cards by career, and the damage by role. */
  private showStatistics({ rogueJobSkillCards, record }: BattleResultData): void {
    const pickedCards = Object.entries(rogueJobSkillCards ?? {}).map(([job, ids]) => ({
      job: Number(job),
      cfgs: ids.flatMap((id) => BattleRogueData.getRogueOptionCfg(id) ?? []),
    }));
    this._skillList.refresh(pickedCards);
    this.ui.txt_empty.visible = pickedCards.length === 0;
    const damages = Object.entries(record).map(([id, valuesByKind]): [number, number] => [
      Number(id),
      valuesByKind[DAMAGE_KIND] || 0,
    ]);
    this._damageList.refresh(getDamageStats(damages));
  }
  /** Level of the campaign, which messages call "chapter". Undefined in other modes. */
  private get levelId(): number | undefined {
    const battle = serviceOf('BattleEventService').getBattleScene(ModeType.chapter);
    return battle?.enterBattleParam?.enterParam.modeData?.chapterId;
  }
  private playTitle(name: string): void {
    this._titleAnimation?.destroy();
    const path = ImagePathUtils.getAniSpinePath('jiesuan');
    const title = new AnimAvatarWrapper().setAnimAvatar('spn', path, name);
    title.playOnce(name, () => title.loopAnim(`${name}_loop`));
    this._titleAnimation = title;
    this.ui.comp_bg.gp_ani.displayObject.addChild(title);
  }

  private toggleTab(tab: 'damage' | 'skills'): void {
    const { ctrl, comp_bg } = this.ui;
    if (ctrl.selectedState === tab) {
      ctrl.selectedState = 'rewards';
      return;
    }
    comp_bg.cntlr_reward.selectedState = 'statistics'; // Only `refresh` resets this.
    ctrl.selectedState = tab;
  }
  private showCard(card: CardRow): void {
    this.ui.gu_rogue.visible = true;
    this._card.cntlr.refresh({ cfg: card, isSuggest: false });
  }

  // ---- Double rewards for an ad.

  refreshDouble(): void {
    const { doubleAdCount } = this.levelService;
    const { btn_doub } = this.ui;
    const limit = Number(rowsOf('barrierConstantSetting')[0].doubleRewardTimes);
    // The font displays `S（1-3）` as 双倍领取(1/3), "claim double".
    btn_doub.txt_num.text = `S（${doubleAdCount}-${limit}）`;
    btn_doub.touchable = !this._hasWatchedAd && doubleAdCount < limit && this._result.rewards.itemCount > 0;
    btn_doub.grayed = !btn_doub.touchable;
  }
  private doubleReward(): void {
    const { ui, _result: result } = this;
    PlatformUtils.playOrSkipAd(
      () => this.claimDouble(ui, result),
      /* onFailure */ null,
      AdTypeEnum.BATTLE_RESULT_DOUBLE,
    );
  }
  /**
   * Claims the reward for the ad, also if the screen has closed since then. `ui` is the component that started the ad:
   * if it is no longer the current one, the reward appears in a separate dialog.
   */
  private claimDouble(ui: BattleResultMain, { rewards, isDoubled }: BattleResultData): void {
    serviceOf('BattleEventService').storeDoubledReward();
    if (this.ui === ui) {
      this._hasWatchedAd = true;
      this.refreshDouble();
    }
    this.levelService.reqMainLevelTakeAdReward((result) => {
      if (this.ui !== ui) {
        if (result === 0) showAward(rewards);
        return;
      }
      // After a reload, the server refuses a reward that it has already granted.
      const wasGrantedBefore = isDoubled && result !== SERVER_ERROR;
      if (result === 0 || wasGrantedBefore) {
        this._rewardList.refresh(rewards.clone().mulByTimes(2).getAllBonuses());
        ui.ctrl.selectedState = 'rewards';
      } else this._hasWatchedAd = false;
      this.refreshDouble();
    });
  }

  private onConfirm(): void {
    this._result.callback();
    this.closeMe();
  }
  protected override onHide(): void {
    this._resultSound?.dispose();
    this._titleAnimation?.destroy();
    this._titleAnimation = null;
  }
}
