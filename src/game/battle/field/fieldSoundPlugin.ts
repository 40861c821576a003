import type { AppEvent } from '../../../base/events';
import { Element } from '../../../battle/define/actions';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import {
  type DamageInfo,
  hasDamageReason,
  interruptsTarget,
  type RoleDeathNotice,
} from '../../../battle/define/damage/damageRecords';
import type { SceneHeroInfo } from '../../../battle/define/info/sceneHeroInfo';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { animationsWithSound } from '../../../battle/define/viewRequests';
import type { CardOffer } from '../../../battle/model/rogue/rogueOffers';
import type { SkillEvent } from '../../../battle/model/skillModel';
import { MusicConst } from '../../../framework/sounds/musicConst';
import { BattleViewPlugin } from '../viewPlugin';
import { battleSoundLimiter, type SoundOptions } from './soundLimiter';

/** Sounds by file name. */
const SOUNDS = {
  hit: {},
  critical: {},
  block: {},
  ice: {},
  fire: {},
  thunder: {},
  heal: { minIntervalMs: 2000, isImportant: true },
  enemyDeath: {},
  allyDeath: { minIntervalMs: 400 },
  alarm: { minIntervalMs: 2500, isImportant: true },
  collapse: { minIntervalMs: 1000, isImportant: true },
  allySpawn: { minIntervalMs: 350 },
  heroJoined: { isImportant: true },
  levelup: { isImportant: true },
  awaken: { isImportant: true },
  offer: { minIntervalMs: 500, isImportant: true },
  dice: { minIntervalMs: 500, isImportant: true },
  boss: { minIntervalMs: 2000, isImportant: true },
  tactics: { isImportant: true },
} satisfies Record<string, SoundOptions>;
type SoundName = keyof typeof SOUNDS;

const SOUND_BY_ELEMENT: Record<number, SoundName> = {
  [Element.ice]: 'ice',
  [Element.fire]: 'fire',
  [Element.lightning]: 'thunder',
};

/** Plays the sounds of battle events: hits, deaths, new heroes, level-ups and warnings. */
export class BattleFieldSoundPlugin extends BattleViewPlugin {
  override onActive(): void {
    super.onActive();
    // The last two are the fanfares at the end of a battle: "failfare" is the file for defeats.
    MusicConst.loadSounds([...animationsWithSound, ...Object.keys(SOUNDS), 'victory', 'failfare']);
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('RE_roleDamage', this.onDamage, this);
    dispatcher[method]('RE_heal', this.onHeal, this);
    dispatcher[method]('RE_roleDead', this.onRoleDead, this);
    dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    dispatcher[method]('SE_roleUseSkill', this.onSkillUse, this);
    dispatcher[method]('BattleHeroEvent_awake_hero', this.onHeroAdded, this);
    dispatcher[method]('BattleHeroEvent_hero_level_up', this.onLevelUp, this);
    dispatcher[method]('BattleRogueEvent_trigger_rouge', this.onOffer, this);
    dispatcher[method]('BattleRogueEvent_play_rogue_num', this.onDiceRoll, this);
    dispatcher[method]('PME_pveBossAboutToRefresh', this.onBossWarning, this);
  }
  private playSound(name: SoundName): void {
    if (this.isInBackground) return;
    battleSoundLimiter.play(MusicConst.getMusicPath(name), SOUNDS[name]);
  }

  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { reason, targetRole, isCritical, isDefense, realDamageType } = data;
    if (!hasDamageReason(reason)) return;
    if (isDefense) {
      this.playSound('block');
      return;
    }
    const info = targetRole.getInfo();
    if (info.isHouse && info.campId === PLAYER_CAMP) this.playSound('alarm');
    const element = SOUND_BY_ELEMENT[realDamageType];
    if (element) this.playSound(element);
    // Damage by buffs and snares is silent, unless it has an element.
    else if (interruptsTarget(reason)) this.playSound(isCritical ? 'critical' : 'hit');
  }
  private onHeal({ data }: AppEvent<DamageInfo>): void {
    if (hasDamageReason(data.reason)) this.playSound('heal');
  }
  private onRoleDead({ data }: AppEvent<RoleDeathNotice>): void {
    const info = data.sceneRole.getInfo();
    if (info.isHouse || info.isBoss) this.playSound('collapse');
    else this.playSound(info.campId === PLAYER_CAMP ? 'allyDeath' : 'enemyDeath');
  }
  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    const info = data.sceneRole.getInfo();
    if (info.campId === PLAYER_CAMP && !info.isHouse && !info.isLeader) this.playSound('allySpawn');
  }
  private onSkillUse({ data }: AppEvent<SkillEvent>): void {
    if (this._roleModel.getLeader(PLAYER_CAMP)?.getInfo().id === data.sourceRoleId) this.playSound('tactics');
  }
  /** Called when a hero joins the battle or is awakened. */
  private onHeroAdded({ data }: AppEvent<SceneHeroInfo>): void {
    this.playSound(data.isAwaken ? 'awaken' : 'heroJoined');
  }
  /** From the level at which a hero awakens on, each level-up has the sound of awakening. */
  private onLevelUp({ data }: AppEvent<SceneHeroInfo>): void {
    this.playSound(data.isAwaken ? 'awaken' : 'levelup');
  }
  private onOffer({ data }: AppEvent<CardOffer>): void {
    if (!data.empty) this.playSound('offer');
  }
  private onDiceRoll(): void {
    this.playSound('dice');
  }
  private onBossWarning(): void {
    this.playSound('boss');
  }
}
