// Effects of picked cards. Each plugin handles one type of effect.

import type { AppEvent } from '../../base/events';
import type { CampId } from '../../base/ids';
import { CardEffectType } from '../../data/cardData';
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
  /** Called when a card with this effect is picked. `CardEffectType` lists the `values` of each type. */
  protected abstract addEffect(values: number[], campId: CampId, card: CardRow): void;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BattleRogueEvent_add_rogue_effect', this.onAddEffect, this);
  }
  private onAddEffect({ data }: AppEvent<CardEffectEvent>): void {
    const { effect, campId, cfg } = data;
    // In test battles without skills, cards can only add heroes.
    if (this.getEnterParam().modeData?.noSkill && effect.type !== CardEffectType.hero) return;
    if (effect.type !== this.getEffectType()) return;
    const values = effect.value.map((text) => Number(text) || 0);
    this.addEffect(values, campId, cfg);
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
    const heroes = isSingleHero
      ? [this._heroModel.getHero(heroId, campId)]
      : this._heroModel.getJobHeros(campId, job);
    for (const hero of heroes) if (hero) visit(hero, /* isOnField */ false);
    // Only deployed heroes have soldiers.
    const heroIds = isSingleHero ? [heroId] : this._heroModel.getAwakeJobHeroIds(job, campId);
    for (const role of this._roleModel.aliveRolesOfCamp(campId)) {
      const info = role.getInfo();
      if (heroIds.includes(info.heroId)) visit(info, /* isOnField */ true);
    }
  }
  /** Returns a deployed hero, or with ID 0 all deployed heroes with the job. */
  protected findDeployedHeroes(heroId: number, job: number, campId: CampId): SceneHeroInfo[] {
    if (heroId <= 0) return this._heroModel.getAwakeJobHeros(campId, job);
    const hero = this._heroModel.getAwakeHeroIdHero(heroId, campId);
    return hero ? [hero] : [];
  }
  protected createSkill(id: number): SkillRecord | undefined {
    return CreateMonsterData.createSkillInfo(id);
  }
}

/** Deploys a hero. */
export class PveRougeAwakeHeroPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.hero;
  }
  protected addEffect([heroId = 0]: number[], campId: CampId): void {
    this._heroModel.awakeHero(heroId, campId);
  }
}

/** Raises the battle level of a hero. */
export class PveRougeHeroLvUpPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.heroLevel;
  }
  protected addEffect([addedLevels, heroId = 0]: number[], campId: CampId): void {
    const hero = this._heroModel.getAwakeHeroIdHero(heroId, campId);
    if (!hero) return;
    const level = hero.battleLevel + (addedLevels || 1);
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
    const tier = isAwakened ? SkillTier.awakened : SkillTier.normal;
    const changedSkills = owner.skillInfoCntlr.getBigSkills().filter((skill) => skill.skillAwaken !== tier);
    for (const skill of changedSkills) skill.skillAwaken = tier;
    return changedSkills.map((skill) => skill.skillId);
  }
}

/** Adds a skill. */
export class PveRougeAddSkillPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.skill;
  }
  protected addEffect([skillId = 0, heroId = 0]: number[], campId: CampId, card: CardRow): void {
    this._rogueModel.addRogueJobSkillCard(card);
    this.forEachInfos(heroId, Number(card.job), campId, (info, isOnField) => {
      const skill = this.createSkill(skillId);
      if (!skill) return;
      info.skillInfoCntlr.addRogueSkill(skill);
      if (isOnField)
        this.dispatcher.fire('SE_addRoleExtraSkill', { sourceRoleId: info.id, skillIds: [skillId] });
    });
  }
}

/** Raises the level of a skill. */
export class PveRougeSkillLvUpPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.skillLevel;
  }
  protected addEffect(
    [skillId = 0, addedLevels = 0, heroId = 0]: number[],
    campId: CampId,
    card: CardRow,
  ): void {
    this._rogueModel.addRogueJobSkillCard(card);
    this.forEachInfos(heroId, Number(card.job), campId, (info, isOnField) => {
      const skill = info.skillInfoCntlr.getSkill(skillId);
      if (skill) skill.skillLevel = (skill.skillLevel ?? 1) + addedLevels;
      if (isOnField) this.dispatcher.fire('SE_resetRoleSkillTriggerEnv', { sourceRoleId: info.id, skillId });
    });
  }
}

/** Changes how many soldiers a hero sends to the field at a time. */
export class PveRougeDispatchNumPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.dispatchNum;
  }
  protected addEffect([addedSoldiers = 0, heroId = 0]: number[], campId: CampId, card: CardRow): void {
    for (const hero of this.findDeployedHeroes(heroId, Number(card.job), campId))
      hero.changeDispatchNum(addedSoldiers);
  }
}

/** Changes how often a hero sends soldiers. */
export class PveRougeDispatchTimePlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.dispatchTime;
  }
  protected addEffect([basisPoints = 0, heroId = 0]: number[], campId: CampId, card: CardRow): void {
    for (const hero of this.findDeployedHeroes(heroId, Number(card.job), campId))
      hero.changeDispatchTime(basisPoints);
  }
}

/** Replaces the basic attack. */
export class PveRougeReplaceAtkPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.attack;
  }
  protected addEffect([skillId = 0, heroId = 0]: number[], campId: CampId, card: CardRow): void {
    this._rogueModel.addRogueJobSkillCard(card);
    this.forEachInfos(heroId, Number(card.job), campId, (info, isOnField) => {
      const skill = this.createSkill(skillId);
      if (!skill) return;
      const oldSkillId = info.skillInfoCntlr.changeAtkSkill(skill);
      if (isOnField) this.dispatcher.fire('SE_changeRoleAtkSkill', { sourceRoleId: info.id, oldSkillId });
    });
  }
}

/** Changes a parameter of a skill. Skill 0 is the basic attack. */
export class PveRougeChangeSkillParmPlugin extends PveRougeEffectBasePlugin {
  protected getEffectType(): number {
    return CardEffectType.skillParam;
  }
  protected addEffect(
    [paramIndex = 0, amount = 0, skillId = 0, heroId = 0]: number[],
    campId: CampId,
    card: CardRow,
  ): void {
    this._rogueModel.addRogueJobSkillCard(card);
    this.forEachInfos(heroId, Number(card.job), campId, ({ id, skillInfoCntlr: skills }, isOnField) => {
      skills.addSkillParm({ paramIndex, amount, skillId, cardId: card.id });
      if (!isOnField) return;
      // Reloads the skill, so that the role uses the new parameter.
      const changedSkillId = skillId || skills.getAtkSkillId();
      this.dispatcher.fire('SE_changeRoleAtkSkill', { sourceRoleId: id, oldSkillId: changedSkillId });
    });
  }
}
