import { MINUTE_MS } from '../../base/dateUtil';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { getTimer } from '../../base/getTimer';
import { GuideData } from '../../data/featureData';
import { gameState } from '../../data/gameState';
import type { TutorialEvent, TutorialGroupRow, TutorialStepRow, TutorialStepType } from '../../data/rows';
import { serviceOf } from '../registry/serviceMgr';
import { showsStory } from '../services/player/guideService';
import { TutorialOverlay } from './overlay';
import type { Rect } from './rects';
import type { StepResult, TutorialStep } from './steps';
import * as steps from './steps';
import { logProgress, logWaiting, warn } from './tutorialLog';

const FIRST_GROUP_ID = 101;
/** Stored as the last completed step of a finished group. */
const DONE_STEP = 999;
/** Steps with this `funcId` point at a confirm dialog, not at a screen. */
const DIALOG_FUNC_ID = 9999;
/** How often the player can close the screens of a group before its steps are skipped. */
const MAX_DISMISSALS = 2;
type StepClass = new (...args: ConstructorParameters<typeof TutorialStep>) => TutorialStep;
/** Classes of the steps with special rules, by the column `stepType` of their table. */
const STEP_CLASSES: Record<TutorialStepType, StepClass> = {
  firstBattle: steps.FirstBattleStep,
  pickCard: steps.PickCardStep,
  swapHeroes: steps.SwapHeroesStep,
  enemyHouse: steps.EnemyHouseStep,
  ownHouse: steps.OwnHouseStep,
  previousLevel: steps.PreviousLevelStep,
  chest: steps.ChestStep,
  nextLevel: steps.NextLevelStep,
  upgradeCamp: steps.UpgradeCampStep,
  selectCamp: steps.SelectCampStep,
  recruit: steps.RecruitStep,
  firstTactic: steps.FirstTacticStep,
  tactic: steps.TacticStep,
};
/** Value of `scene` for steps outside of battles. */
const OUTSIDE_BATTLES = 0;
const guideService = () => serviceOf('GuideService');
const findFirstBattleStep = (group: number): number =>
  GuideData.getGroupSteps(group).findIndex(({ scene }) => scene !== OUTSIDE_BATTLES);
function getStepClass({ stepType, scene, funcId }: TutorialStepRow): StepClass {
  if (stepType) return STEP_CLASSES[stepType];
  if (scene !== OUTSIDE_BATTLES) return steps.BattleStep;
  return Number(funcId) === DIALOG_FUNC_ID ? steps.ConfirmStep : steps.ScreenStep;
}

/**
 * Shows one step at a time. The result of a step decides what comes next. If several rows apply, the first one counts:
 *
 * | result                | condition                                      | next                                          |
 * |-----------------------|------------------------------------------------|-----------------------------------------------|
 * | done                  |                                                | next step; after the last one, the next group |
 * | closed or battleEnded | the group already counts as done: see `isDone` | next group                                    |
 * | battleEnded           |                                                | first battle step again, in the next battle   |
 * | closed                | more than `MAX_DISMISSALS` times in this group | next step                                     |
 * | closed                |                                                | first step of the group again                 |
 *
 * A group starts when its condition is met. Until then, a reminder appears at intervals.
 */
export class GuideMgr implements IFrameListener {
  static readonly me = new GuideMgr();
  private _overlay: TutorialOverlay | null = null;
  private _step: TutorialStep | null = null;
  /** Current group, or the next one, whose condition may not be met yet. */
  private _group: TutorialGroupRow | undefined;
  /** How often the player has closed the screens of the current group. */
  private _dismissalCount = 0;
  /** Time when the last group ended, from which the interval of the reminder counts. */
  private _idleSince = 0;
  /** True if `_step` belongs to the reminder, not to `_group`. */
  private _isReminding = false;
  /** Closes the loading screen of a new player. */
  private _onFirstBattleShown: (() => void) | null = null;
  private _isEnabled = true;
  private readonly _stepClassesById = new Map<number, StepClass>();
  private readonly _battleCampAreas = new Map<number, Rect>();

  startup(): void {
    this._overlay = new TutorialOverlay();
    const unfinishedGroup = this.findUnfinishedGroup(FIRST_GROUP_ID);
    this._group = unfinishedGroup;
    if (unfinishedGroup) {
      const { id, restartID } = unfinishedGroup;
      // Stores that the group has begun. Some groups count as done from then on, so they are stored later.
      if (!this.isDone(unfinishedGroup, /* storedStep */ 0)) guideService().setGuideStep(id, 0);
      // After a reload, some groups resume with an earlier one.
      this._group = GuideData.getGroupConfigById(restartID) ?? unfinishedGroup;
    }
    // The loading screen needn't wait for a first battle that was won before a reload.
    if (unfinishedGroup?.id !== FIRST_GROUP_ID) this.notifyFirstBattleShown();
    // When no group is left, the reminder starts immediately.
    this._idleSince = this._group ? getTimer() : Number.NEGATIVE_INFINITY;
    guideService().on('GUIDE_GOTO_STEP', ({ data }) => this.startGroup(data.group, data.step), this);
    EnterFrameDispatcher.instance.addTimeListener(this, steps.TICK_MS);
  }
  onEnterFrame(): void {
    if (!this._isEnabled) return;
    // The next group may replace a reminder, but no step of another group.
    const canStartGroup = !this._step || this._isReminding;
    if (canStartGroup && this._group && this.isConditionMet(this._group)) this.startGroup(this._group.id, 0);
    else if (this._step) this._step.tick();
    else this.startReminderIfDue();
  }

  /** True if the tutorial starts with a battle, as for new players. */
  get startsInBattle(): boolean {
    const group = this.findUnfinishedGroup(FIRST_GROUP_ID);
    return group?.id === FIRST_GROUP_ID && serviceOf('BattleEventService').stage !== 'over';
  }
  /** True while the player can tap only what the tutorial points at. */
  get isBlocking(): boolean {
    return this._overlay?.isBlocking ?? false;
  }
  /** Sets a callback for when the first battle is shown or refused. */
  onFirstBattleShown(callback: () => void): void {
    this._onFirstBattleShown = callback;
  }
  /** Called after each step. Only the first one, which starts the battle, finds a callback. */
  private notifyFirstBattleShown(): void {
    this._onFirstBattleShown?.();
    this._onFirstBattleShown = null;
  }

  /** Starts a group immediately, even a finished one. Used by the developer panel. */
  guideGroup(group: number): void {
    if (this._overlay) guideService().fire('GUIDE_GOTO_STEP', { group, step: 0 });
  }
  private startGroup(id: number, step: number): void {
    const group = GuideData.getGroupConfigById(id);
    if (!this._isEnabled || !group) return;
    this._step?.dispose();
    this.startStep(group, step);
  }

  private isConditionMet({ id, condition }: TutorialGroupRow): boolean {
    const isConditionMet = !condition || serviceOf('ModuleOpenService').checkCondEnough(condition);
    if (!isConditionMet) logWaiting('引导组开启条件未满足 ', id, condition);
    return isConditionMet;
  }
  /** Returns the group `id`, or the next one that the player hasn't done. */
  private findUnfinishedGroup(id: number): TutorialGroupRow | undefined {
    const group = GuideData.getGroupConfigById(id);
    return group && this.isDone(group) ? this.findUnfinishedGroup(group.nextGroup) : group;
  }
  /**
   * With `isJump`, a group counts as done once it has begun, otherwise once its last step is stored. `storedStep` is the
   * last completed step, or negative if the group hasn't begun.
   */
  private isDone({ id, isJump }: TutorialGroupRow, storedStep = guideService().getGuideStep(id)): boolean {
    // Players who have won the first level need no first battle.
    if (id === FIRST_GROUP_ID && gameState.currentLevel() > 0) return true;
    return storedStep >= 0 && (isJump !== 0 || storedStep >= GuideData.getGroupSteps(id).length - 1);
  }

  private startStep(group: TutorialGroupRow, index: number): void {
    const row = GuideData.getGroupSteps(group.id)[index];
    this._isReminding = group === GuideData.groupLoopConfig;
    if (!row) return this.finish(group);
    logProgress('执行引导', group.id, index);
    guideService().report(row.id);
    this._step = this.createStep(row, (result) => this.onStepEnd(group, row, result));
  }
  private onStepEnd(group: TutorialGroupRow, row: TutorialStepRow, result: StepResult): void {
    this.notifyFirstBattleShown();
    if (result === 'done') return this.startNextStep(group, row);
    if (this.isDone(group)) return this.finish(group);
    const { restartID } = group;
    if (result === 'battleEnded') return this.startGroup(restartID, findFirstBattleStep(restartID));
    this._dismissalCount++;
    if (this._dismissalCount > MAX_DISMISSALS) this.startStep(group, row.step + 1);
    else this.startGroup(restartID, 0);
  }
  private createStep(row: TutorialStepRow, onEnd: (result: StepResult) => void): TutorialStep {
    const Step = this._stepClassesById.get(row.id) ?? getStepClass(row);
    return new Step(row, this._overlay!, onEnd);
  }
  private startNextStep(group: TutorialGroupRow, previousStep: TutorialStepRow): void {
    const { id, step } = previousStep;
    // The reminder has no progress to store.
    if (!this._isReminding) {
      if (id === group.completeID) return this.finish(group);
      guideService().setGuideStep(group.id, step);
    }
    this.startStep(group, step + 1);
    // The next page of a story opens immediately, so that the game isn't visible between two pages.
    if (showsStory(previousStep)) this._step?.tick();
  }
  private finish(group: TutorialGroupRow): void {
    logProgress('当前组引导完成 ', group.id);
    this._step = null;
    this._dismissalCount = 0;
    this._idleSince = getTimer();
    if (this._isReminding) return;
    guideService().setGuideStep(group.id, DONE_STEP);
    this._group = this.findUnfinishedGroup(group.nextGroup);
  }
  private startReminderIfDue(): void {
    const reminder = GuideData.groupLoopConfig;
    if (getTimer() - this._idleSince <= (reminder?.cd ?? MINUTE_MS)) return;
    if (!reminder) {
      warn('没有循环引导');
      this._idleSince = getTimer();
      return;
    }
    if (this.isConditionMet(reminder)) this.startStep(reminder, 0);
  }

  // All below is unused so far, meant for screens that depend on the state of the tutorial, and for developers.
  /** Fires an event that steps can wait for. */
  guideEvent(name: TutorialEvent): void {
    guideService().fire(name);
  }
  /** Replaces the class of a step. */
  registerStep(group: number, step: number, Step: StepClass): void {
    const row = GuideData.getGroupSteps(group)[step];
    if (row) this._stepClassesById.set(row.id, Step);
  }
  getStep(group: number, step: number): TutorialStep | null {
    const row = GuideData.getGroupSteps(group)[step];
    return row ? this.createStep(row, () => {}) : null;
  }
  /** True while a step is active. It may still wait for its screen. */
  hasGuide(): boolean {
    return this._step !== null;
  }
  /** True while a step is visible. */
  isGuideIng(): boolean {
    return this._step?.isShown ?? false;
  }
  isGuideBattleDone(): boolean {
    return !this._isEnabled || !this.startsInBattle;
  }
  /** Stores the position of a camp on the battlefield. */
  setBattleCampData(camp: number, rect: Rect): void {
    this._battleCampAreas.set(camp, rect);
  }
  getBattleCampData(camp: number): Rect | undefined {
    return this._battleCampAreas.get(camp);
  }
  /** Turns the tutorial off, or on again. Its next group starts after a reload of the game. */
  guideOpenOrClose(): void {
    if (!this._overlay) return;
    this._isEnabled = !this._isEnabled;
    logProgress(this._isEnabled ? '引导打开' : '引导关闭', '并清除当前引导');
    this.clear();
  }
  /** Marks all groups as finished. */
  guideComplete(): void {
    if (!this._overlay) return;
    this.clear();
    guideService().setGuideStepGm(GuideData.baseGroupConfigs.map(({ id }) => `${id}:${DONE_STEP}`).join('#'));
  }
  /** Ends the current step without storing its progress. */
  private clear(): void {
    this._step?.dispose();
    this._step = null;
    this._group = undefined;
    this._idleSince = getTimer();
  }
}
