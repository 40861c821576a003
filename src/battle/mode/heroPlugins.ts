// Heroes stay beside the field, and regularly send soldiers into their lanes. They also share skills and swap
// slots.

import type { AppEvent } from '../../base/events';
import { ObjectUtils } from '../../base/objectUtils';
import { splitNumbers } from '../../data/tables';
import { PLAYER_CAMP } from '../define/camps';
import { type SkillRecord, SkillType, SpecialJob } from '../define/info/roleRecord';
import type { SceneHeroInfo } from '../define/info/sceneHeroInfo';
import { type SceneRoleInfoSkillCntlr, SkillOwnerType } from '../define/info/sceneRoleInfoSkillCntlr';
import { FIELD_WIDTH } from '../model/battleGeneralUtils';
import { BattlePluginModels } from '../rules/battlePluginModels';
import { InputQueue, InputType } from './playerInputs';

const SLOT_COUNT = 5;
/** Selects heroes of all jobs in the queries of `HeroModel`. */
const ANY_JOB = 0;

/** Hero or role that receives a shared skill. */
interface SkillReceiver {
  readonly skillInfoCntlr: SceneRoleInfoSkillCntlr;
}

/** Each hero keeps its own attacks. */
const canBeShared = ({ isShared, skillType }: SkillRecord): boolean =>
  isShared === 1 && skillType !== SkillType.houseAttack && skillType !== SkillType.basicAttack;

/** Gives shared skills to all heroes with the right job, before the battle starts. */
export class PveShareHeroSkillPlugin extends BattlePluginModels {
  override onActive(): void {
    super.onActive();
    const heroes = this._heroModel;
    this.shareSkills([...heroes.getCampHeros(PLAYER_CAMP).values()], (job) =>
      heroes.getJobHeros(PLAYER_CAMP, job),
    );
  }

  private shareSkills(owners: SceneHeroInfo[], findReceivers: (job: number) => SkillReceiver[]): void {
    for (const skill of this.findSharedSkills(owners)) {
      for (const job of new Set(splitNumbers(skill.job))) {
        for (const receiver of findReceivers(job)) this.addSharedSkill(skill, receiver);
      }
    }
  }
  private addSharedSkill(skill: SkillRecord, { skillInfoCntlr: skills }: SkillReceiver): void {
    if (skills.hasSkillId(skill.skillId)) return;
    skills.addSkill(ObjectUtils.deepCopy(skill));
    if (skills.dataType !== SkillOwnerType.role) return;
    // Roles on the field must also start the script of the new skill.
    this.dispatcher.fire('SE_addRoleExtraSkill', {
      sourceRoleId: skills.roleId,
      skillIds: [skill.skillId],
    });
  }
  private findSharedSkills(owners: SceneHeroInfo[]): SkillRecord[] {
    const sharedSkills = new Map<number, SkillRecord>();
    for (const hero of owners) {
      if (hero.job === SpecialJob.house || hero.job === SpecialJob.leader) continue;
      if (!hero.skillInfo) {
        console.warn('日志:', '英雄不存在，或者英雄技能不存在');
        continue;
      }
      for (const skill of hero.skillInfo.skillInfoList) {
        // The first hero with the skill shares it.
        if (canBeShared(skill) && !sharedSkills.has(skill.skillId)) sharedSkills.set(skill.skillId, skill);
      }
    }
    return [...sharedSkills.values()];
  }

  // All below is unused so far, meant for heroes that learn shared skills when they are deployed.
  /** Shares skills among deployed heroes, and with their roles on the field. */
  shareAmongDeployed(): void {
    const heroes = this._heroModel;
    this.shareSkills(heroes.getAwakeJobHeros(PLAYER_CAMP, ANY_JOB), (job) => [
      ...heroes.getAwakeJobHeros(PLAYER_CAMP, job),
      ...this._roleModel.getCampJobRoles(PLAYER_CAMP, job).map((role) => role.getInfo()),
    ]);
  }
}

/** Parses the two slots of a swap, which are sent as 100 * first + second. */
const parseSlots = (param: number | string): [number, number] => {
  const value = Number(param);
  return [Math.floor(value / 100), value % 100];
};
const isSlot = (slot: number): boolean => Number.isInteger(slot) && slot >= 0 && slot < SLOT_COUNT;

/** Swaps the slots of two heroes when the player has dragged their cards, and thereby the lanes of their soldiers. */
export class PveRoleCardListPlugin extends BattlePluginModels {
  private readonly _swapInputs = new InputQueue(this.model, InputType.swapHeroes, ({ btnParam }) =>
    parseSlots(btnParam).every(isSlot),
  );

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this._swapInputs.listen(method);
  }
  private onTick(): void {
    for (const input of this._swapInputs.takeAll()) {
      const [first, second] = parseSlots(input.btnParam);
      this._heroModel.swapHeroSolt(first, second, PLAYER_CAMP);
      this.dispatcher.fire('BattleHeroEvent_refresh_hero');
      this._swapInputs.confirm(input);
    }
  }
}

// Positions of the soldiers, in logic units. Each slot has two lanes.
const LANE_WIDTH = FIELD_WIDTH / SLOT_COUNT / 2;
const FIRST_ROW_Y = 818;
const ROW_HEIGHT = 56;

/** Sends soldiers of the heroes to the field: when a hero joins the battle, and then at the hero's interval. */
export class PveServantRefreshPlugin extends BattlePluginModels {
  private _dispatchingHeroes: SceneHeroInfo[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
    this.dispatcher[method]('BattleHeroEvent_awake_hero', this.onAwake, this);
  }
  private onAwake({ data }: AppEvent<SceneHeroInfo>): void {
    this._dispatchingHeroes.push(data);
  }
  private onTick(): void {
    if (this._recordModel.hasBattleEnd) return;
    const dt = this._clockModel.getDeltTime();
    this._heroModel.forEachAwakedHero((hero) => {
      const areSoldiersDue = hero.tick(dt);
      if (areSoldiersDue) this._dispatchingHeroes.push(hero);
    }, PLAYER_CAMP);
    const dispatchingHeroes = this._dispatchingHeroes;
    if (dispatchingHeroes.length === 0) return;
    this._dispatchingHeroes = [];
    for (const hero of dispatchingHeroes) this.dispatchSoldiers(hero);
  }

  private dispatchSoldiers(hero: SceneHeroInfo): void {
    const count = hero.dispatchNum;
    for (let i = 0; i < count; i++) {
      const role = hero.copyRoleInfoData();
      // Each slot has two lanes, so two soldiers form a row.
      const laneX = LANE_WIDTH * ((i % 2) + 0.5);
      const slotX = 2 * LANE_WIDTH * hero.soltId;
      // The last one of an odd number is centred between the lanes.
      const isSingle = i === count - 1 && count % 2 === 1;
      role.baseInfo.x = laneX + slotX + (isSingle ? LANE_WIDTH / 2 : 0);
      role.baseInfo.y = FIRST_ROW_Y - ROW_HEIGHT * Math.floor(i / 2);
      role.baseInfo.id = this._roleModel.buildEntityId(hero.campId);
      this._roleModel.notifyAddRole(role);
    }
  }
}
