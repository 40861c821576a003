// Notices: new monsters, rules in the first level, and boss warnings.

import type { AppEvent } from '../../../base/events';
import { ENEMY_CAMP } from '../../../battle/define/camps';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { SpawnGroup } from '../../../battle/mode/monsterWaves';
import { ChapterData } from '../../../data/levelData';
import { splitNumbers } from '../../../data/tables';
import { LayerManager } from '../../../framework/panels/layerManager';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { BattleBossTimerComp, BattleBubbleTipsComp } from '../../ui/BattleUI';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import type { B_BattleBossTimerComp, B_BattleBubbleTipsComp } from '../hud/hints';
import { ScreenPlugin } from './screenPlugins';

/** Introduces monsters when they appear for the first time. */
abstract class BattleUIMonReminderPlugin extends ScreenPlugin {
  private _newMonsterIds = new Set<number>();

  protected abstract getReminderIds(): number[];

  override onActive(): void {
    this._newMonsterIds = new Set(this.getReminderIds());
    if (this._newMonsterIds.size > 0) super.onActive();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
  }
  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const id = data.sceneRole.getInfo().getDefineInfo()?.monsterId ?? 0;
    if (this._newMonsterIds.delete(id)) this.screen.reminderMonster(id);
  }
  private onTick(): void {
    this.screen.onTick(this._recordModel.battleRecordTime);
  }
}

/** Announces the monsters that appear in this level for the first time. */
export class BattleNormalUIMonReminderPlugin extends BattleUIMonReminderPlugin {
  protected getReminderIds(): number[] {
    const getMonsterIds = (id: number): number[] =>
      splitNumbers(ChapterData.getChapterInfoById(id).showMonster);
    const earlierIds = new Set<number>();
    for (let id = this.chapterId - 1; id > 0; id--)
      for (const monster of getMonsterIds(id)) earlierIds.add(monster);
    return getMonsterIds(this.chapterId).filter((id) => !earlierIds.has(id));
  }
}
/** The tower has no new monsters. */
export class BattleAbyssmUIMonReminderPlugin extends BattleUIMonReminderPlugin {
  protected getReminderIds(): number[] {
    return [];
  }
}

/** Values of `ScreenAnchor`: the parts of the screen to which views are attached. */
const GridAnchor = { CENTER: 5, BOTTOM_LEFT: 7 };
const FIRST_CHAPTER_ID = 1;
/** Number of tips: one about the house, one about the progress. */
const TIP_COUNT = 2;
const HOUSE_TIP = '【攻城】英雄靠近暗影巢穴就会攻打它，巢穴血量为0时胜利';
// 棋子 is a role.
const PROGRESS_TIP = '【进度】100%时且战场内无怪物棋子时，则直接获胜';
const PROGRESS_TIP_PERCENT = 20;
/** Right of the player's house, where no roles fight. */
const BUBBLE_POSITION = { x: 402, y: 856 };

/** Explains in the first level how to win a battle. */
export class BattleBubbleTipsPlugin extends ScreenPlugin {
  private _bubble: B_BattleBubbleTipsComp | null = null;
  private _hasShownHouseTip = false;
  private _hasShownProgressTip = false;

  override onActive(): void {
    if (this.chapterId !== FIRST_CHAPTER_ID) return;
    this._bubble = BattleBubbleTipsComp.createInstance() as B_BattleBubbleTipsComp | null;
    this._bubble?.cntlr.setUIModel(this.ui);
    if (this._bubble) super.onActive();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('RE_roleHpMpChange', this.onHpChange, this);
    this.dispatcher[method]('BattleRogueEvent_trigger_rouge', this.onOffer, this);
  }
  private showBubble(tips: string): void {
    const tick = this._recordModel.battleRecordTime;
    this._bubble?.cntlr.refresh({ ...BUBBLE_POSITION, tips, gridType: GridAnchor.CENTER, tick });
  }
  /** Hides the bubble while cards are offered in its place. The next tick, after the offer, shows it again. */
  private onOffer(): void {
    if (this._bubble) this._bubble.visible = false;
  }
  private onHpChange({ data }: AppEvent<{ sceneRoleId: number }>): void {
    const house = this._roleModel.getHouse(ENEMY_CAMP)?.getInfo();
    if (this._hasShownHouseTip || house?.id !== data.sceneRoleId || house.hp === house.maxHp) return;
    this._hasShownHouseTip = true;
    this.showBubble(HOUSE_TIP);
  }
  private onTick(): void {
    if (!this._bubble) return;
    const bubble = this._bubble.cntlr;
    const areAllClosed = bubble.okCount >= TIP_COUNT;
    if (areAllClosed) return;
    this._bubble.visible = true;
    // Wait until the tip about the house is closed.
    if (!this._hasShownProgressTip && !bubble.isShown && this.progress >= PROGRESS_TIP_PERCENT) {
      this._hasShownProgressTip = true;
      this.showBubble(PROGRESS_TIP);
    }
    bubble.onTick(this._recordModel.battleRecordTime);
  }
  override dispose(): void {
    if (!this.hasDisposed()) this._bubble?.dispose();
    super.dispose();
  }
}

/**
 * The banner is above the player's house, clear of the boss's path. It covers new roles only briefly. `y` is
 * relative to the centre of the screen.
 */
const BANNER_PLACEMENT = { y: 232, scale: 0.7 };
/** The countdown is at the left edge, next to the tactics. `y` is relative to the bottom edge. */
const COUNTDOWN_POSITION = { x: 4, y: -256 };
/** Animations by `warnType`: 1 announces monsters, 2 a strong enemy. */
const WARNING_ANIMS: Record<number, string> = { 1: 'guaiwulaixi', 2: 'qiangdilaixi' };

/** Shows a banner and a countdown before a boss appears. */
export class PveModeBossAppearEffectPlugin extends ScreenPlugin {
  private _banner: AnimAvatarWrapper | null = null;
  private _timer: B_BattleBossTimerComp | null = null;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('PME_pveBossAboutToRefresh', this.onBossWarning, this);
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onEnd, this);
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onEnd(): void {
    if (this._timer) this._timer.visible = false;
  }
  private onBossWarning({ data }: AppEvent<{ refreshCfg: SpawnGroup; warnType: number }>): void {
    const anim = WARNING_ANIMS[data.warnType];
    if (!anim) return;
    this.showBanner(anim);
    this.startCountdown(data.refreshCfg);
  }
  private showBanner(anim: string): void {
    const { originWidth, originHeight } = LayerManager.instance;
    if (!this._banner) {
      this._banner = new AnimAvatarWrapper().setAnimAvatar(
        'spn',
        ImagePathUtils.getAniSpinePath('bosscome'),
        anim,
      );
      this._banner.x = originWidth / 2;
      this._banner.y = originHeight / 2 + BANNER_PLACEMENT.y;
      this._banner.scaleX = this._banner.scaleY = BANNER_PLACEMENT.scale;
      this.ui.addUIView('aboveScene', this._banner);
      this.ui.addGridObject(this._banner, GridAnchor.CENTER);
    }
    this._banner.playOnce(anim);
  }
  /** Shows the time until the boss appears. New monsters aren't introduced until then. */
  private startCountdown({ time, cfgs }: SpawnGroup): void {
    if (!this._timer) {
      this._timer = BattleBossTimerComp.createInstance() as B_BattleBossTimerComp | null;
      if (!this._timer) return;
      this._timer.setXY(COUNTDOWN_POSITION.x, LayerManager.instance.originHeight + COUNTDOWN_POSITION.y);
      this.ui.addUIView('aboveScene', this._timer.displayObject);
      this.ui.addGridObject(this._timer.displayObject, GridAnchor.BOTTOM_LEFT);
    }
    this.screen.hideIntroductionsUntil(time);
    this._timer.cntlr.startRunTimer(this._recordModel.battleRecordTime, time, cfgs[0].bornMonster);
  }
  private onTick(): void {
    this._timer?.cntlr.onTick(this._recordModel.battleRecordTime);
  }
  override dispose(): void {
    if (!this.hasDisposed()) {
      this._banner?.destroy();
      this._timer?.dispose();
    }
    super.dispose();
  }
}
