// Effects of picked cards. Each plugin handles one type of effect.

import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { CardEffectType } from '../../data/levelData';
import type { CardRow } from '../../data/rows';
import { CreateMonsterData } from '../define/info/monsterData';
import { type SkillRecord, SkillTier } from '../define/info/roleRecord';
import { AWAKENED_MIN_BATTLE_LEVEL, type SceneHeroInfo } from '../define/info/sceneHeroInfo';
import type { SceneRoleInfo } from '../define/info/sceneRoleInfo';
import { BattlePluginModels } from '../rules/battlePluginModels';

export interface CardEffectEvent {
  effect: { type: number; value: string[] };
  campId: CampId;
  /** The picked card. */
  cfg: CardRow;
}

/** Stars from which the ultimate skill of a hero can be awakened, which makes it stronger. */
const AWAKENED_SKILL_MIN_STARS = 16;

/**
 * Base class of plugins that apply one type of card effect. "Rouge" in their names means the cards ("rogue").
 *
 * "Awake" heroes are deployed: they have a slot, and send soldiers to the field. "Awakened" skills are stronger ones.
 */
abstract class PveRougeEffectBasePlugin extends BattlePluginModels {
  protected abstract getEffectType(): number;
  protected abstract addEffect(value: string[], campId: CampId, cfg: CardRow): void;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BattleRogueEvent_add_rogue_effect', this.onAddEffect, this);
  }
  private onAddEffect({ data }: AppEvent<CardEffectEvent>): void {
    const { effect, campId, cfg } = data;
    // In test battles without skills, cards can only add heroes.
    if (this.getEnterParam().modeData?.noSkill && effect.type !== CardEffectType.hero) return;
    if (effect.type === this.getEffectType()) this.addEffect(effect.value, campId, cfg);
  }

  /**
   * Visits a hero and its soldiers on the field. Hero 0 means all heroes with the card's job, even if they aren't
   * deployed yet, so that they have the effect later.
   */
  protected forEachInfos(
    heroId: number,
    job: number,
    campId: CampId,
    visit: (info: SceneHeroInfo | SceneRoleInfo, isOnField: boolean) => void,
  ): void {
    const isSingleHero = heroId > 0;
    const hero = this._heroModel.getHero(heroId, campId);
    if (!isSingleHero)
      for (const jobHero of this._heroModel.getJobHeros(campId, job)) visit(jobHero, /* isOnField */ false);
    else if (hero) visit(hero, /* isOnField */ false);
    // Only deployed heroes have soldiers.
    const heroIds = isSingleHero ? [heroId] : this._heroModel.getAwakeJobHeroIds(job, campId);
    for (const role of this._roleModel.aliveRolesOfCamp(campId)) {
      const info = role.getInfo();
      if (heroIds.includes(info.heroId)) visit(info, /* isOnField */ true);
    }
  }
  /** Returns a deployed hero, or with ID 0 all deployed heroes with the job. */
  protected findDeployedHeroes(heroId: number, job: number, campId: CampId): SceneHeroInfo[] {
    const hero = this._heroModel.getAwakeHeroIdHero(heroId, campId);
    if (heroId > 0) return hero ? [hero] : [];
    return this._heroModel.getAwakeJobHeros(campId, job);
  }
  protected createSkill(id: number): SkillRecord | undefined {
    return CreateMonsterData.createSkillInfo(id);
  }
}

const parseNumberAt = (value: string[], index: number): number => Number(value[index]) || 0;

/** Deploys a hero. `value`: [hero ID] */
export class PveRougeAwakeHeroPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.hero;
  }
  protected addEffect(value: string[], campId: CampId): void {
    this._heroModel.awakeHero(parseNumberAt(value, 0), campId);
  }
}

/** Raises the battle level of a hero. `value`: [levels, hero ID] */
export class PveRougeHeroLvUpPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.heroLevel;
  }
  protected addEffect(value: string[], campId: CampId): void {
    const heroId = parseNumberAt(value, 1);
    const hero = this._heroModel.getAwakeHeroIdHero(heroId, campId);
    if (!hero) return;
    const level = hero.battleLevel + (parseNumberAt(value, 0) || 1);
    this._heroModel.setBattleLevel(heroId, campId, level);
    this.updateUltimateSkills(hero, level);
    for (const role of this._roleModel.aliveRolesOfCamp(campId)) {
      const info = role.getInfo();
      if (info.heroId !== heroId) continue;
      info.battleLevel = level;
      for (const skillId of this.updateUltimateSkills(info, level))
        this.dispatcher.fire('SE_resetRoleSkillTriggerEnv', { sourceRoleId: info.id, skillId });
    }
  }
  /** Awakens the ultimate skills if the hero meets the conditions. Returns the IDs of those that have changed. */
  private updateUltimateSkills(owner: SceneHeroInfo | SceneRoleInfo, level: number): number[] {
    const isAwakened = owner.star >= AWAKENED_SKILL_MIN_STARS && level >= AWAKENED_MIN_BATTLE_LEVEL;
    const awaken = isAwakened ? SkillTier.awakened : SkillTier.normal;
    const changedSkills = owner.skillInfoCntlr.getBigSkills().filter((skill) => skill.skillAwaken !== awaken);
    for (const skill of changedSkills) skill.skillAwaken = awaken;
    return changedSkills.map((skill) => skill.skillId);
  }
}

/** Adds a skill. `value`: [skill ID, hero ID] */
export class PveRougeAddSkillPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.skill;
  }
  protected addEffect(value: string[], campId: CampId, cfg: CardRow): void {
    this._rogueModel.addRogueJobSkillCard(cfg);
    const skillId = parseNumberAt(value, 0);
    this.forEachInfos(parseNumberAt(value, 1), Number(cfg.job), campId, (info, isOnField) => {
      const skill = this.createSkill(skillId);
      if (!skill) return;
      info.skillInfoCntlr.addRogueSkill(skill);
      if (isOnField)
        this.dispatcher.fire('SE_addRoleExtraSkill', { sourceRoleId: info.id, skillIds: [skillId] });
    });
  }
}

/** Raises the level of a skill. `value`: [skill ID, levels, hero ID] */
export class PveRougeSkillLvUpPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.skillLevel;
  }
  protected addEffect(value: string[], campId: CampId, cfg: CardRow): void {
    this._rogueModel.addRogueJobSkillCard(cfg);
    const skillId = parseNumberAt(value, 0);
    this.forEachInfos(parseNumberAt(value, 2), Number(cfg.job), campId, (info, isOnField) => {
      const skill = info.skillInfoCntlr.getSkill(skillId);
      if (skill) skill.skillLevel = (skill.skillLevel ?? 1) + parseNumberAt(value, 1);
      if (isOnField) this.dispatcher.fire('SE_resetRoleSkillTriggerEnv', { sourceRoleId: info.id, skillId });
    });
  }
}

/** Changes how many soldiers a hero sends to the field at a time. `value`: [amount, hero ID] */
export class PveRougeDispatchNumPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.dispatchNum;
  }
  protected addEffect(value: string[], campId: CampId, cfg: CardRow): void {
    for (const hero of this.findDeployedHeroes(parseNumberAt(value, 1), Number(cfg.job), campId))
      hero.changeDispatchNum(parseNumberAt(value, 0));
  }
}

/** Changes how often a hero sends soldiers. `value`: [basis points, hero ID] */
export class PveRougeDispatchTimePlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.dispatchTime;
  }
  protected addEffect(value: string[], campId: CampId, cfg: CardRow): void {
    for (const hero of this.findDeployedHeroes(parseNumberAt(value, 1), Number(cfg.job), campId))
      hero.changeDispatchTime(parseNumberAt(value, 0));
  }
}

/** Replaces the basic attack. `value`: [skill ID, hero ID] */
export class PveRougeReplaceAtkPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.attack;
  }
  protected addEffect(value: string[], campId: CampId, cfg: CardRow): void {
    this._rogueModel.addRogueJobSkillCard(cfg);
    this.forEachInfos(parseNumberAt(value, 1), Number(cfg.job), campId, (info, isOnField) => {
      const skill = this.createSkill(parseNumberAt(value, 0));
      if (!skill) return;
      const oldSkillId = info.skillInfoCntlr.changeAtkSkill(skill);
      if (isOnField) this.dispatcher.fire('SE_changeRoleAtkSkill', { sourceRoleId: info.id, oldSkillId });
    });
  }
}

/** Changes a parameter of a skill. */
export class PveRougeChangeSkillParmPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.skillParam;
  }
  /** `value`: [index in the skill parameters, amount, skill ID (0: basic attack), hero ID] */
  protected addEffect(value: string[], campId: CampId, cfg: CardRow): void {
    this._rogueModel.addRogueJobSkillCard(cfg);
    const skillId = parseNumberAt(value, 2);
    const heroId = parseNumberAt(value, 3);
    const change = [parseNumberAt(value, 0), parseNumberAt(value, 1), skillId, heroId, cfg.id];
    this.forEachInfos(heroId, Number(cfg.job), campId, ({ id, skillInfoCntlr: skills }, isOnField) => {
      skills.addSkillParm(change);
      if (!isOnField) return;
      const oldSkillId = skillId || skills.getAtkSkillId();
      this.dispatcher.fire('SE_changeRoleAtkSkill', { sourceRoleId: id, oldSkillId });
    });
  }
}
