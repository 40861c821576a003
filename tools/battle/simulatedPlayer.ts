// Simulated players, and the parameters of a level for them.

import { createSeededRandom, type RandomUtil, randInfo } from '../../src/base/randomUtil';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { InputType } from '../../src/battle/mode/playerInputs';
import type { RecordModel } from '../../src/battle/model/recordModel';
import type { RogueModel } from '../../src/battle/model/rogue/rogueModel';
import { CardKind, EXTRA_REFRESH_RULE } from '../../src/data/cardData';
import { ChapterData } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import type { CardRow } from '../../src/data/rows';
import { rowsOf } from '../../src/data/tables';
import { UsageError } from './options';
import type { Player } from './play';
import { findTacticTarget, pickBestCard } from './strategy';
import { createHeroRole, createHouseRole, createLeaderRole, type Team } from './teams';

/** Parameter for refreshing cards without an ad. */
const FREE_REFRESH = 1;
/** Tactics of simulated players: logs, healing and burning oil. */
const TACTIC_IDS = [9001, 9002, 9003];
const TACTIC_INTERVAL_TICKS = 30;
const SWAP_INTERVAL_TICKS = 97;
/** Interval for aimed tactics: half a second, like a human's reaction time. */
const AIM_INTERVAL_TICKS = 8;

/** Creates the parameters of a campaign battle. */
export function createLevelParam(
  team: Team,
  { level: chapterId, seed, tactics = TACTIC_IDS }: { level: number; seed: number; tactics?: number[] },
): BattleConfig {
  if (ChapterData.getChapterRefreshCfgs(chapterId).size === 0)
    throw new UsageError(`Unknown level ${chapterId}.`);
  const heroes = team.heroes.map((id, i) => createHeroRole(id, team, PLAYER_CAMP, i + 1));
  const heroCount = heroes.length;
  const unlockedCards = rowsOf('unitUnlockSetting')
    .filter(({ rogueCardId, unlockLv }) => rogueCardId > 0 && unlockLv <= team.level)
    .map(({ rogueCardId }) => rogueCardId);
  return {
    modeType: ModeType.chapter,
    battleId: 1,
    randInfo: randInfo(seed),
    modeData: { chapterId, maxSpeedRatio: 2 },
    specialRuleList: [EXTRA_REFRESH_RULE],
    campInfo: {
      [PLAYER_CAMP]: {
        campId: PLAYER_CAMP,
        teamId: PLAYER_CAMP,
        userId: 1,
        rogueEventList: unlockedCards,
        roleInfoList: [
          ...heroes,
          createHouseRole(team.level, PLAYER_CAMP, heroCount + 1),
          // The leader doesn't fight. Its skills are the player's tactics.
          createLeaderRole(PLAYER_CAMP, heroCount + 2, team.level, tactics),
        ],
      },
      [ENEMY_CAMP]: { campId: ENEMY_CAMP, teamId: ENEMY_CAMP, userId: -1, roleInfoList: [] },
    },
  };
}

export interface PlayStyle {
  /** rarest: prefers heroes, then the rarest card. random: picks at random. best: picks the most useful card. */
  cards: 'rarest' | 'random' | 'best';
  /** random: at a random enemy every 2 s. aimed: when and where it is most useful. */
  tactics: 'random' | 'aimed' | 'never';
  /** Also swaps random slots of the team regularly. */
  swapsHeroes?: boolean;
}
export const AVERAGE_PLAYER: PlayStyle = { cards: 'rarest', tactics: 'random' };
export const RANDOM_PLAYER: PlayStyle = { cards: 'random', tactics: 'random', swapsHeroes: true };
/**
 * Plays well. Unlike people, knows the measured values of cards and the positions of enemies in the battle rules. People
 * see the characters instead, and `aimAtEnemy` finds the positions for them.
 */
export const SKILLED_PLAYER: PlayStyle = { cards: 'best', tactics: 'aimed' };

/** Rates a card by its rarity. Heroes are better than all other cards, and empty slots are the worst. */
function rateRarity(card: CardRow | undefined): number {
  if (!card) return -1;
  const rarity = card.card;
  return card.cardType === CardKind.hero ? 100 + rarity : rarity;
}

/** Plays a battle in a given style. Uses separate random numbers, so that those of the battle stay the same. */
export class SimulatedPlayer implements Player {
  private readonly _random: RandomUtil;
  // Listeners set these two, and the player's response resets them.
  /** True if cards are offered. */
  private _hasOffer = false;
  /** True if a die is shown, which the player has to confirm. */
  private _isDiceShown = false;
  private _isListening = false;

  constructor(
    seed: number,
    private readonly _style: PlayStyle = AVERAGE_PLAYER,
  ) {
    this._random = createSeededRandom(seed);
  }

  act(scene: BattleScene, tick: number): void {
    const record = scene.battleModel.getModel('recordModel');
    const cardModel = scene.battleModel.getModel('cardModel');
    if (!this._isListening) this.addListeners(scene, cardModel);
    if (this._isDiceShown) {
      this._isDiceShown = false;
      record.tryTriggerBtn(PLAYER_CAMP, InputType.diceRolled, 0);
    } else if (this._hasOffer) {
      this._hasOffer = false;
      this.respondToOffer(scene, record, cardModel);
    }
    const { tactics, swapsHeroes } = this._style;
    if (tactics === 'random' && tick % TACTIC_INTERVAL_TICKS === 0) this.useRandomTactic(scene, record);
    if (tactics === 'aimed' && tick % AIM_INTERVAL_TICKS === 0) this.useAimedTactics(scene, record);
    // The input contains both slots: 100 × first + second. Includes slot 5, which doesn't exist, so that battles also
    // have refused inputs.
    if (swapsHeroes && tick % SWAP_INTERVAL_TICKS === 0)
      record.tryTriggerBtn(PLAYER_CAMP, InputType.swapHeroes, 100 * this.randomInt(6) + this.randomInt(6));
  }

  private addListeners(scene: BattleScene, cardModel: RogueModel): void {
    this._isListening = true;
    // The first offer appears before the listeners are added.
    this._hasOffer = cardModel.eventRefreshMgr.isRogueLock;
    scene.dispatcher.on('BattleRogueEvent_trigger_rouge', ({ data }) => {
      this._hasOffer = !data?.empty;
    });
    scene.dispatcher.on('battlerogueevent_trigger_rouge_refresh_card', () => {
      this._hasOffer = true;
    });
    scene.dispatcher.on('BattleRogueEvent_play_rogue_num', () => {
      this._isDiceShown = true;
    });
  }
  private randomInt(count: number): number {
    return Math.floor(this._random.nextFloat() * count);
  }
  private respondToOffer(scene: BattleScene, record: RecordModel, cardModel: RogueModel): void {
    const index = this.chooseCard(scene, cardModel);
    if (index === -1) record.tryTriggerBtn(PLAYER_CAMP, InputType.refreshCards, FREE_REFRESH);
    else record.tryTriggerBtn(PLAYER_CAMP, InputType.pickCard, index);
  }
  /** Returns the index of the card to pick, or -1 to refresh the offer. */
  private chooseCard(scene: BattleScene, cardModel: RogueModel): number {
    const cards = cardModel.getCards();
    if (this._style.cards === 'random') return this.randomInt(cards.length);
    if (this._style.cards === 'best') {
      const canRefresh = cardModel.specialRule.getRemainingRefreshes(/* isByAd */ false) > 0;
      return pickBestCard(scene, cards, canRefresh);
    }
    const ratings = cards.map(rateRarity);
    return ratings.indexOf(Math.max(...ratings));
  }
  private useRandomTactic(scene: BattleScene, record: RecordModel): void {
    const roles = scene.battleModel.getModel('roleModel');
    const enemies = roles.aliveRolesOfCamp(ENEMY_CAMP).filter((role) => !role.getInfo().isHouse);
    const target = enemies[this.randomInt(enemies.length)]?.getInfo().getPosition();
    if (!target) return;
    const tactics = roles.getLeader(PLAYER_CAMP)?.getInfo().skillInfoCntlr.getSkillInfoList() ?? [];
    if (tactics.length === 0) return;
    const { skillId } = tactics[this.randomInt(tactics.length)];
    const input = `${skillId}#${Math.round(target.x)}_${Math.round(target.y)}`;
    record.tryTriggerBtn(PLAYER_CAMP, InputType.leaderSkill, input);
  }
  private useAimedTactics(scene: BattleScene, record: RecordModel): void {
    const leader = scene.battleModel.getModel('roleModel').getLeader(PLAYER_CAMP)?.getInfo();
    if (!leader) return;
    const skills = scene.battleModel.getModel('skillModel');
    for (const skill of skills.getRoleAllSkillInfo(leader.id)) {
      if (!skill.checkSkillCdFinish()) continue;
      const target = findTacticTarget(scene, skill.skillId);
      if (!target) continue;
      const input = skills.writeSkillUseParam(skill.skillId, target);
      record.tryTriggerBtn(PLAYER_CAMP, InputType.leaderSkill, input);
    }
  }
}
