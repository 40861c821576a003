import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { ChapterData } from '../../../data/levelData';
import { MaterialType } from '../../../data/materialType';
import { ResBackgroundLoader } from '../../../framework/assets/backgroundLoader';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { Tween } from '../../../framework/utils/tween';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { bindBadge } from '../../badges/badgeTree';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { GameCntlr } from '../../registry/gameCntlr';
import { serviceOf } from '../../registry/serviceMgr';
import { heroService } from '../../services/hero/heroService';
import { isFeatureUnlocked, openFeature } from '../../services/moduleOpenService';
import { ChallengeBinder, ChallengeMain } from '../../ui/Challenge';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { M_LobbyMiddleComp } from './teamAndGuest';
import { bindChallenge, M_LevelInfo2Comp, M_LevelInfoComp, M_LobbyTaskComp } from './widgets';

/** The chests move down by `height` while a notice scrolls above them. */
const NOTICE_SHIFT = { height: 44, ms: 200 };

/** The first lobby page: the next level, the team, and the button that starts the battle. */
export class ChallengeCntlr extends GameCntlr<ChallengeMain> {
  /** Selected level. In names of tables and screens, a "copy" is a level. */
  private _levelId = 1;
  private _sweepAnim: AnimAvatarWrapper | null = null;
  /** Position of the chests without a notice. */
  private _awardY = 0;

  constructor() {
    super(ChallengeMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    ChallengeBinder.bindAll();
    bindChallenge();
  }

  protected override onBuildComplete(): void {
    const { ui } = this;
    this._awardY = ui.comp_award.y;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('lobby', 'lobby_bg', 'jpg');
    ui.comp_middle.img_zhuozi.url = ImagePathUtils.getFGuiBg('challenge', 'ZhuoZi'); // Table of the guest.
    M_LevelInfo2Comp.of(ui.comp_award).changeLevelHandler = (id) => this.onLevelChange(id);
    bindBadge(ui.btn_copy_reward.comp_redPoint, 'CHAPTER_REWARD');
    bindBadge(ui.btn_attendant.comp_redPoint, 'LOBBY_BTN_BARTENDER');
    // `img_chat_redPoint` replaces the badge in the button, which is hidden because it gets no name.
    bindBadge(ui.btn_chat.comp_redPoint);
    bindBadge(ui.img_chat_redPoint, 'CHAT');
    ui.btn_fight.onClick(this.onFight, this);
    // "sd" stands for saodang, sweeping: it grants the rewards of a level without a battle.
    ui.mc_sd.onClick(() => this.openModule(FeatureId.LevelSweep));
    ui.btn_copy_reward.onClick(() => this.openModule(FeatureId.Chapter));
    ui.btn_chat.onClick(() => openFeature(FeatureId.Chat, { defaultChatType: 0 })); // World chat.
    for (const button of [ui.btn_attendant, ui.gp_role])
      button.onClick(() => openFeature(FeatureId.Attendant));
  }
  protected override onShow(): void {
    this.copyId = serviceOf('LevelService').getNextLevelId();
    this.moveBelowNotice();
  }
  protected override setListeners(_isOn: boolean, method: ListenerMethod): void {
    serviceOf('LobbyService')[method]('NOTICE_VISIBILITY_CHANGED', this.moveBelowNotice, this);
  }
  /** Moves the chests down while a notice scrolls above them. */
  private moveBelowNotice(): void {
    const y = this._awardY + (serviceOf('LobbyService').isNoticeVisible ? NOTICE_SHIFT.height : 0);
    Tween.removeTweens(this.ui.comp_award);
    Tween.get(this.ui.comp_award).to({ y }, NOTICE_SHIFT.ms);
  }
  /** Shows a level. Levels are also called copies. */
  set copyId(levelId: number) {
    this._levelId = levelId;
    // Preloads the images of the next battle.
    const { chapterMap } = ChapterData.getChapterInfoById(levelId);
    const { getBattleBg, getEnemyHouseImg } = ImagePathUtils;
    ResBackgroundLoader.addFirst([], [getBattleBg(chapterMap), getEnemyHouseImg(chapterMap)]);
    this.refreshView();
  }
  onLevelChange(levelId: number): void {
    if (levelId !== this._levelId) this.copyId = levelId;
  }

  refreshView(): void {
    const { ui, _levelId: levelId } = this;
    if (!ui) return;
    ui.btn_fight.lb_num.text = `x${ChapterData.getChapterInfoById(levelId).cost}`;
    this.updateSweepButton(isFeatureUnlocked(FeatureId.LevelSweep));
    const hasAllMedals = serviceOf('MedalService').isComoleteAll();
    ui.comp_task.visible = isFeatureUnlocked(FeatureId.MedalRoot) && !hasAllMedals;
    M_LobbyTaskComp.of(ui.comp_task).refresh();
    M_LobbyMiddleComp.of(ui.comp_middle).refresh(levelId);
    M_LevelInfo2Comp.of(ui.comp_award).refresh();
    M_LevelInfoComp.of(ui.comp_level).refresh(levelId);
    ui.btn_chat.visible = true;
    this.showLock(ui.btn_chat, FeatureId.Chat);
    this.showLock(ui.btn_attendant, FeatureId.Attendant);
  }
  private showLock({ img_tile, img_lock }: ChallengeMain['btn_chat'], id: FeatureId): void {
    img_tile.grayed = img_lock.visible = !isFeatureUnlocked(id);
  }
  private updateSweepButton(isVisible: boolean): void {
    this.ui.mc_sd.visible = isVisible;
    this._sweepAnim?.destroy();
    this._sweepAnim = null;
    if (!isVisible) return;
    const path = ImagePathUtils.getAniMcPath('saodang');
    this._sweepAnim = new AnimAvatarWrapper().setAnimAvatar('mc', path, 'saodang');
    this._sweepAnim.x = this.ui.mc_sd.width / 2;
    this._sweepAnim.y = this.ui.mc_sd.height / 2;
    this.ui.mc_sd.displayObject.addChild(this._sweepAnim);
  }

  private onFight(): void {
    if (heroService().currSelectTeamFormationHeroList.length === 0) {
      showToast('队伍里还没有英雄');
      this.openModule(FeatureId.HeroRoot);
      return;
    }
    const { cost } = ChapterData.getChapterInfoById(this._levelId);
    if (this.serviceMgr.getMaterialCount(MaterialType.ITEM, Item.stamina) < cost) {
      SystemPanels.showConfirmPanel('体力不足，是否前往购买？', () => this.openModule(FeatureId.BuyStamina));
      return;
    }
    if (serviceOf('BattleEventService').checkCanEnterPveBattle())
      serviceOf('ChallengeService').startBattle(this._levelId);
  }

  protected override onDispose(): void {
    this._sweepAnim?.destroy();
  }
}
