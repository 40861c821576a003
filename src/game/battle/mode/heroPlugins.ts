// Hero cards and leader skills of the player.

import type { AppEvent } from '../../../base/events';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../../battle/define/camps';
import type { XY } from '../../../battle/define/geometry/mathUtil';
import type { SceneHeroInfo } from '../../../battle/define/info/sceneHeroInfo';
import { InputType } from '../../../battle/mode/playerInputs';
import type { SkillEvent } from '../../../battle/model/skillModel';
import { SkillData } from '../../../data/skillData';
import { splitNumbers } from '../../../data/tables';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import { LayerManager } from '../../../framework/panels/layerManager';
import type { RoleAvatar } from '../../avatar/roleAvatar';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { serviceOf } from '../../registry/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { aimAtEnemy, type DrawnEnemy } from '../field/crowdLayout';
import type { SkillSlot } from '../hud/skillButton';
import { ScreenPlugin } from './screenPlugins';

/** Minimum distance to release a skill. Shorter movements cancel it. */
const MIN_DRAG_PX = 50;
/** Vertical position of skill names, as a fraction of the screen: on the enemy's house, so that the fights stay visible. */
const SKILL_NAME_Y = 0.18;

/** Shows the leader's skills with their cooldowns. */
export class PveReplayLeaderSkillPanelPlugin extends ScreenPlugin {
  private _slotCount = -1;
  private _nameEffect: AnimAvatarWrapper | null = null;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('SE_roleUseSkill', this.onUseSkill, this);
  }
  private onTick(): void {
    const leader = this._roleModel.getLeader(PLAYER_CAMP);
    const skills = leader ? this._skillModel.getRoleAllSkillInfo(leader.getInfo().id) : [];
    const slots = skills
      .filter((skill) => !skill.isPassive)
      .map(
        (skill): SkillSlot => ({
          skillId: skill.skillId,
          curCD: skill.skillCD,
          maxCD: skill.skillTotalCD || skill.skillInfo.skillCD,
        }),
      );
    // Recreate the buttons only if their number has changed.
    if (slots.length === this._slotCount) this.screen.updateSkillCD(slots);
    else this.screen.setSkillData(slots);
    this._slotCount = slots.length;
  }
  /** Shows the name of powerful skills across the screen. */
  private onUseSkill({ data }: AppEvent<SkillEvent>): void {
    if (this._roleModel.getLeader(PLAYER_CAMP)?.getInfo().id !== data.sourceRoleId) return;
    const [file, anim] = (SkillData.getSkillCfg(data.skillInfo.skillId)?.skillEffectRes ?? '').split('#');
    if (!file || !anim) return;
    this._nameEffect?.destroy();
    const effect = new AnimAvatarWrapper().setAnimAvatar('spn', ImagePathUtils.getAniSpinePath(file), anim);
    this._nameEffect = effect;
    effect.x = LayerManager.instance.logicWidth / 2;
    effect.y = LayerManager.instance.logicHeight * SKILL_NAME_Y;
    this.ui.addUIView('sceneUI', effect);
    effect.playOnce(anim, () => {
      effect.visible = false; // Not destroyed, so that its images stay loaded for the next use.
    });
  }
  override dispose(): void {
    this._nameEffect?.destroy();
    this._nameEffect = null;
    super.dispose();
  }
}

/** Lets the player use the leader's skills: by a tap, or by dragging aimed ones onto the battlefield. */
export class PveLeaderSkillPanelPlugin extends PveReplayLeaderSkillPanelPlugin {
  /** Skill that the player drags, and the stage position where the drag began. */
  private _aimedSkill: { skillId: number; x: number; y: number } | null = null;

  override onActive(): void {
    super.onActive();
    this.screen.addLeaderSkillCallback(
      (slot) => this.onClick(slot),
      (slot, pointer) => this.onDown(slot, pointer),
    );
  }
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('BattleRogueEvent_trigger_rouge', this.stopAiming, this);
    if (!isOn) this.stopAiming();
  }

  private onClick({ skillId, curCD }: SkillSlot): void {
    if (curCD <= 0 && !SkillData.isAimed(skillId!)) this.useSkill(skillId!, { x: 0, y: 0 });
  }
  private onDown({ skillId, curCD }: SkillSlot, { x, y }: { x: number; y: number }): void {
    if (curCD > 0 || !SkillData.isAimed(skillId!)) return;
    this.stopAiming();
    this._aimedSkill = { skillId: skillId!, x, y };
    this.screen.showSkillArea(this.getAreaDiameter(skillId!), x, y);
    this.setPointerListeners('on');
  }
  /** Returns the diameter of the target area, which depends on the level of the skill. */
  private getAreaDiameter(skillId: number): number {
    const leader = this._roleModel.getLeader(PLAYER_CAMP);
    const skill = leader && this._skillModel.getRoleSkillInfo(leader.getInfo().id, skillId);
    if (!skill) return 0;
    const level = Math.max(1, skill.skillInfo.skillLevel ?? 1);
    const diameters = splitNumbers(SkillData.getSkillCfg(skillId)?.releaseRange);
    // Higher levels than those in the table have the last diameter.
    return diameters[level - 1] ?? diameters.at(-1) ?? 0;
  }
  private setPointerListeners(method: 'on' | 'off'): void {
    const { stage } = LayerManager.instance;
    stage[method](PointerType.MOVE, this.onMove, this);
    stage[method](PointerType.UP, this.onUp, this);
  }
  private isDragged({ stageX, stageY }: PointerData): boolean {
    const { x, y } = this._aimedSkill!;
    return Math.hypot(stageX - x, stageY - y) >= MIN_DRAG_PX;
  }
  private canReleaseAt(pointer: PointerData): boolean {
    return this.isDragged(pointer) && this.screen.inBattleArea(pointer.stageX, pointer.stageY);
  }
  private onMove({ data }: AppEvent<PointerData>): void {
    this.screen.moveSkillArea(data.stageX, data.stageY, this.canReleaseAt(data));
  }
  private onUp({ data }: AppEvent<PointerData>): void {
    const { skillId } = this._aimedSkill!;
    const isTap = !this.isDragged(data);
    const canRelease = this.canReleaseAt(data);
    this.stopAiming();
    if (data.cancelled) return;
    if (isTap) showToast('拖到战场上释放');
    if (!canRelease) return;
    const target = this.getTarget(skillId, data);
    this.ui.setAim(skillId, target, data.stageX, data.stageY);
    this.useSkill(skillId, target);
    serviceOf('GuideService').fire('TACTIC_DRAGGED');
  }
  /** Returns the position that a skill hits if it is released here. */
  private getTarget(skillId: number, { stageX, stageY }: PointerData): XY {
    const enemies: (DrawnEnemy & { depth: number })[] = [];
    for (const role of this._roleModel.getCampRoles(ENEMY_CAMP)) {
      const info = role.getInfo();
      const avatar = role.getAvatarProxy() as RoleAvatar | null;
      const box = avatar?.stageBox;
      if (info.isHouse || !avatar || !box) continue;
      const center = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
      const depth = avatar.getContainer().zIndex;
      enemies.push({ position: info.getPosition(), center, size: box, depth });
    }
    enemies.sort((a, b) => a.depth - b.depth);
    const areaRadius = this.getAreaDiameter(skillId) / 2;
    const target = aimAtEnemy({ x: stageX, y: stageY }, areaRadius, enemies);
    const { x, y } = target ?? this.ui.globalToLogicPos(stageX, stageY);
    return { x: Math.floor(x), y: Math.floor(y) };
  }
  private stopAiming(): void {
    if (!this._aimedSkill) return;
    this._aimedSkill = null;
    this.setPointerListeners('off');
    this.screen.hideSkillArea();
  }
  private useSkill(skillId: number, target: XY): void {
    const btnParam = this._skillModel.writeSkillUseParam(skillId, target);
    this.dispatcher.fire('BUCE_tryTriggerBtn', {
      campId: PLAYER_CAMP,
      btnType: InputType.leaderSkill,
      btnParam,
    });
  }
}

/** Shows the cards of the player's heroes. */
export class BattleReplayRoleCardListViewPlugin extends ScreenPlugin {
  override onActive(): void {
    super.onActive();
    this.refresh();
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BattleHeroEvent_awake_hero', this.onAwake, this);
    this.dispatcher[method]('BattleHeroEvent_hero_level_up', this.onLevelUp, this);
    this.dispatcher[method]('BattleHeroEvent_refresh_hero', this.refresh, this);
  }
  private refresh(): void {
    const heroes = this._heroModel.getAwakeCampHeros(PLAYER_CAMP);
    this.screen.showHeroList(heroes);
    this.dispatcher.fire('BG_show_hero', heroes);
  }
  private onAwake({ data }: AppEvent<SceneHeroInfo>): void {
    this.refresh();
    this.screen.awakeHero(data);
  }
  private onLevelUp({ data }: AppEvent<SceneHeroInfo>): void {
    this.screen.levelUpHero(data);
  }
}

/** Lets the player swap two heroes by dragging their cards. */
export class BattleRoleCardListViewPlugin extends BattleReplayRoleCardListViewPlugin {
  /** True while the tutorial drags a card. */
  private _isSimulated = false;

  override onActive(): void {
    super.onActive();
    this.screen.addSwapCallback((targetIndex, draggedIndex) => this.swapHeroes(targetIndex, draggedIndex));
  }
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('guide_SIMULATION_DOWN', this.onSimulatedPress, this);
  }
  private onSimulatedPress({ data }: AppEvent<{ x: number; y: number }>): void {
    this._isSimulated = true;
    this.screen.simulatorDown(data);
  }
  private swapHeroes(targetIndex: number, draggedIndex: number): void {
    if (this.hasDisposed()) return;
    if (this._isSimulated) this.dispatcher.fire('guide_SIMULATION_SWITCH_DONE', true);
    this._isSimulated = false;
    const btnParam = 100 * targetIndex + draggedIndex; // Inputs have a single number for both positions.
    this.dispatcher.fire('BUCE_tryTriggerBtn', {
      campId: PLAYER_CAMP,
      btnType: InputType.swapHeroes,
      btnParam,
    });
  }
}
