import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../../base/frameListener';
import type { SceneHeroInfo } from '../../../battle/define/info/sceneHeroInfo';
import { type CardOffer, OfferCause } from '../../../battle/model/rogue/rogueOffers';
import { ModeType } from '../../../data/modeType';
import { SkillData } from '../../../data/skillData';
import type { PointerData } from '../../../engine/display/pointer';
import { REPEAT_FOREVER } from '../../../engine/ui/transition';
import type { UIProgressBar } from '../../../engine/ui/uiProgressBar';
import { LayerManager } from '../../../framework/panels/layerManager';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { createNonVirtualList } from '../../comp/virtualList';
import { serviceOf } from '../../registry/serviceMgr';
import { BattleUIMain } from '../../ui/BattleUI';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { B_BattleCardListComp } from './cards';
import { B_BattleMonReminderComp } from './hints';
import { B_BattleRoguelikeComp, B_BattleRogueTimeComp, type OfferedCard, type RefreshCounts } from './offer';
import { toTitleGlyphs } from './panels';
import { B_BattleSkillButtonItem, type SkillSlot } from './skillButton';

/** Distance in px to the top edge. Tall screens add `topInset`. */
const TOP_MARGIN = 20;
const formatTwoDigits = (value: number): string => String(value).padStart(2, '0');

type SkillCallback = (slot: SkillSlot, pointer: { x: number; y: number }) => void;
const hasSkill = (slot: SkillSlot | undefined): boolean => Boolean(slot?.skillId && !slot.lock);
/** Returns the position of a tap on the stage. Taps that the tutorial simulates have no event. */
const getPointerPosition = (event: { data: PointerData } | undefined): { x: number; y: number } => ({
  x: event?.data.stageX ?? 0,
  y: event?.data.stageY ?? 0,
});

/**
 * Main battle screen: hit points of the houses, time, progress, buttons and the leader's skills. The bottom part
 * shows the heroes, an offer of cards, or the dice.
 */
export class MainScreenCntlr extends ComponentCntlr<BattleUIMain> implements IFrameListener {
  private _battleArea = { x: 0, y: 0, width: 0, height: 0 };
  /** Displayed progress towards the next offer, in percent. */
  private _lastPercent = 0;
  /** Position of monster introductions, below the enemy's house. `y` is relative to the centre of the screen. */
  private _introductionPosition!: { x: number; y: number };
  private _skills!: CL_ListComp<SkillSlot, B_BattleSkillButtonItem>;
  private _skillSlots: SkillSlot[] = [];
  private _onSkillClick: SkillCallback | null = null;
  private _onSkillDown: SkillCallback | null = null;
  private _dice: AnimAvatarWrapper | null = null;
  private _onDiceEnd: ((count: number) => void) | null = null;
  private _diceCount = 0;

  protected override onInited(): void {
    const ui = this._ui;
    ui.loader_line.url = ImagePathUtils.getFGuiBg('battle', 'DiBian');
    ui.comp_skillArea.loader_bg.icon = ImagePathUtils.getFGuiBg('battle', 'JiNengShiFangFanWei');
    ui.comp_skillArea.touchable = false;
    B_BattleMonReminderComp.of(ui.comp_monReminder).targetButton = ui.btn_helper;
    this._introductionPosition = { x: ui.comp_monReminder.x, y: ui.comp_monReminder.y - ui.height / 2 };
    this._skills = createNonVirtualList(ui.list_skill, B_BattleSkillButtonItem)
      .onClick((_slot, _button, index, event) => {
        const slot = this._skillSlots[index];
        if (hasSkill(slot)) this._onSkillClick?.(slot, getPointerPosition(event));
        else if (slot?.desc) showToast(slot.desc); // Why the slot is empty.
      })
      .onDown((_slot, _button, index, event) => {
        const slot = this._skillSlots[index];
        if (hasSkill(slot)) this._onSkillDown?.(slot, getPointerPosition(event));
      });
    ui.gp_top.y = TOP_MARGIN + LayerManager.instance.topInset;
    EnterFrameDispatcher.instance.on(this);
  }
  /** Updates the hero cards, also while the battle is paused. */
  onEnterFrame(): void {
    if (this._ui.cntlr_showCard.selectedState === 'heroes')
      B_BattleCardListComp.of(this._ui.comp_cardList).viewTick();
  }

  /** Stores where skills can be used, and centres the monster introductions. Called when the screen is resized. */
  setBattleArea(x: number, y: number, width: number, height: number): void {
    this._battleArea = { x, y, width, height };
    const centerY = this._ui.height / 2;
    const introduction = B_BattleMonReminderComp.of(this._ui.comp_monReminder);
    introduction.setXY(this._introductionPosition.x, centerY + this._introductionPosition.y);
  }
  setBattleMode(mode: number): void {
    if (mode === ModeType.tower) this._ui.comp_rogueTime.visible = false;
  }
  /** Shows the hit points of the player's house. `setBHp` does so for the enemy's house. */
  setAHp(hp: number, maxHp: number): void {
    updateHpBar(this._ui.bar_l, hp, maxHp);
  }
  setBHp(hp: number, maxHp: number): void {
    updateHpBar(this._ui.bar_r, hp, maxHp);
  }
  /** Shows the name of the level. */
  updateCopy(name: string): void {
    this._ui.comp_titleCopy.txt_copy.text = toTitleGlyphs(name);
  }
  updateTime(minutes: number, seconds: number): void {
    this._ui.comp_titleCopy.txt_time.text = `${formatTwoDigits(minutes)}:${formatTwoDigits(seconds)}`;
  }
  updateProgress(percent: number): void {
    this._ui.comp_titleCopy.txt_progress.text = `进${Math.min(percent, 100)}%`;
  }
  /** Shows the current tick, for debugging. */
  showFrame(index: number): void {
    this._ui.txt_frame.visible = true;
    this._ui.txt_frame.text = String(index);
  }
  showOtherBtn(isVisible: boolean): void {
    this._ui.btn_pause.visible = this._ui.btn_speed.visible = this._ui.list_skill.visible = isVisible;
  }
  /** Queues the introduction of a new monster. */
  reminderMonster(id: number): void {
    B_BattleMonReminderComp.of(this._ui.comp_monReminder).addReminder(id);
  }
  hideIntroductionsUntil(endTime: number): void {
    B_BattleMonReminderComp.of(this._ui.comp_monReminder).hideUntil(endTime);
  }
  onTick(time: number): void {
    B_BattleMonReminderComp.of(this._ui.comp_monReminder).onTick(time);
  }
  /** Shows the progress towards the next offer. */
  updateLeftTime(percent: number): void {
    const bar = B_BattleRogueTimeComp.of(this._ui.comp_rogueTime);
    // Animate only increases. The full bar, and its restart after an offer, appear immediately.
    if (percent > this._lastPercent && percent !== 100) bar.tweenValue(percent, /* seconds */ 0.05);
    else bar.value = percent;
    this._lastPercent = percent;
  }

  /** Replaces the hero cards at the bottom by the offered cards. */
  showRoguelike(cards: OfferedCard[], refreshes: RefreshCounts): void {
    this._ui.cntlr_showCard.selectedState = 'offer';
    this.setRoguelike(cards, refreshes);
  }
  /** Shows other cards after a refresh. */
  setRoguelike(cards: OfferedCard[], refreshes: RefreshCounts): void {
    const panel = B_BattleRoguelikeComp.of(this._ui.comp_roguelike);
    panel.refresh(cards);
    panel.refreshBtn(refreshes);
  }
  hideRoguelike(): void {
    this._ui.cntlr_showCard.selectedState = 'heroes';
    const panel = B_BattleRoguelikeComp.of(this._ui.comp_roguelike);
    panel.clearAni();
    panel.refresh([]);
    this._ui.comp_roguelike.cntrl_type.selectedState = 'regular';
  }
  /** Shows the current and total number of offers for a defeated boss. */
  showRoguelikeDiceNum({ type, curIndex, maxIndex }: CardOffer): void {
    if (type !== OfferCause.boss) return;
    this._ui.comp_roguelike.cntrl_type.selectedState = 'boss';
    B_BattleRoguelikeComp.of(this._ui.comp_roguelike).showDiceNum(curIndex, maxIndex);
  }

  setDiceAniComplete(callback: (count: number) => void): void {
    this._onDiceEnd = callback;
  }
  /** Plays the animation of the dice, which ends with this number. */
  showRogueDice(count: number): void {
    const { comp_dice: diceArea, cntlr_showCard: bottomState } = this._ui;
    if (bottomState.selectedState === 'dice') return;
    bottomState.selectedState = 'dice';
    this._diceCount = count;
    diceArea.onClick(this.notifyDiceEnd, this);
    const anim = `dice${count}`;
    this._dice = new AnimAvatarWrapper().setAnimAvatar('spn', ImagePathUtils.getAniSpinePath('dice'), anim);
    this._dice.x = diceArea.width / 2;
    this._dice.y = diceArea.height / 2;
    diceArea.displayObject.addChild(this._dice);
    this._dice.playOnce(anim, () => this.notifyDiceEnd());
  }
  /** Called at the end of the animation, or at a tap that skips it. */
  private notifyDiceEnd(): void {
    this._onDiceEnd?.(this._diceCount);
  }
  hideRogueDice(): void {
    if (this._ui.cntlr_showCard.selectedState !== 'dice') return;
    this._ui.comp_dice.offClick(this.notifyDiceEnd, this);
    this._ui.cntlr_showCard.selectedState = 'heroes';
    this._dice?.destroy();
    this._dice = null;
  }

  showHeroList(heroes: readonly (SceneHeroInfo | null)[]): void {
    B_BattleCardListComp.of(this._ui.comp_cardList).refresh(heroes);
  }
  addSwapCallback(callback: (targetIndex: number, draggedIndex: number) => void): void {
    B_BattleCardListComp.of(this._ui.comp_cardList).addSwapCallback(callback);
  }
  simulatorDown(point: { x: number; y: number }): void {
    B_BattleCardListComp.of(this._ui.comp_cardList).simulatorDown(point);
  }
  awakeHero(hero: SceneHeroInfo): void {
    B_BattleCardListComp.of(this._ui.comp_cardList).awakeHero(hero);
  }
  levelUpHero(hero: SceneHeroInfo): void {
    B_BattleCardListComp.of(this._ui.comp_cardList).levelUpHero(hero);
  }

  addLeaderSkillCallback(onClick: SkillCallback, onDown: SkillCallback): void {
    this._onSkillClick = onClick;
    this._onSkillDown = onDown;
  }
  /** Puts the leader's skills into the player's tactic slots. */
  setSkillData(skills: SkillSlot[]): void {
    const tacticSlots = serviceOf('HeroTacticsService').tacticsSlotInfoList;
    this._skillSlots = tacticSlots.map(({ unlock, desc }, i): SkillSlot => {
      const skill = unlock ? skills[i] : undefined;
      return { curCD: 0, maxCD: 0, ...skill, lock: !unlock, desc };
    });
    this._skills.refresh(this._skillSlots);
  }
  updateSkillCD(skills: SkillSlot[]): void {
    this._skills.getItemCells().forEach((button, i) => {
      const skill = skills[i];
      if (!skill) return;
      this._skillSlots[i] = { ...this._skillSlots[i], curCD: skill.curCD, maxCD: skill.maxCD };
      button.cntlr.updateCD(skill);
    });
  }
  /** Index of the first skill that is ready and can be dragged onto the battlefield, or -1. */
  get aimedSkillIndex(): number {
    return this._skillSlots.findIndex(
      ({ skillId, curCD }) => skillId !== undefined && curCD <= 0 && SkillData.isAimed(skillId),
    );
  }
  /** Shows the target area of a skill under the pointer. */
  showSkillArea(diameter: number, stageX: number, stageY: number): void {
    const area = this._ui.comp_skillArea;
    this._ui.cntlr_skillArea.selectedState = 'aiming';
    const scale = area.width > 0 ? diameter / area.width : 1;
    area.setScale(scale, scale);
    area.tween_alpha.play(/* onEnd */ null, REPEAT_FOREVER);
    this.moveSkillArea(stageX, stageY, /* isValid */ false);
  }
  moveSkillArea(stageX: number, stageY: number, isValid: boolean): void {
    const area = this._ui.comp_skillArea;
    const { x, y } = this._ui.globalToLocal(stageX, stageY);
    const offset = area.pivotAsAnchor ? 0 : (area.width * area.scaleX) / 2;
    area.setXY(x - offset, y - offset);
    area.cntlr_color.selectedState = isValid ? 'valid' : 'invalid';
  }
  hideSkillArea(): void {
    this._ui.cntlr_skillArea.selectedState = 'none';
    this._ui.comp_skillArea.tween_alpha.stop(/* complete */ false);
  }
  inBattleArea(stageX: number, stageY: number): boolean {
    const point = this._ui.globalToLocal(stageX, stageY);
    const { x, y, width, height } = this._battleArea;
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
  }

  protected override onDispose(): void {
    EnterFrameDispatcher.instance.off(this);
    this._dice?.destroy();
    this._skills.dispose();
    this._onSkillClick = this._onSkillDown = this._onDiceEnd = null;
  }
}
export class B_BattleUIMain extends withCntlr(BattleUIMain, MainScreenCntlr) {}

function updateHpBar(bar: UIProgressBar, hp: number, maxHp: number): void {
  bar.max = maxHp;
  bar.value = Math.min(hp, maxHp);
}
