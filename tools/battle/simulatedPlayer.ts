// A level, and players of all kinds for it.

import type { AppEvent } from '../../src/base/events';
import { type RandomUtil, randInfo, randomFrom } from '../../src/base/randomUtil';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { ENEMY, PLAYER } from '../../src/battle/define/camps';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { Control } from '../../src/battle/mode/controls';
import type { RecordModel } from '../../src/battle/model/recordModel';
import type { RogueModel } from '../../src/battle/model/rogue/rogueModel';
import { CardKind, ChapterData, EXTRA_REFRESH_RULE } from '../../src/data/levelData';
import { ModeType } from '../../src/data/modeType';
import { rowsOf } from '../../src/data/tables';
import { UsageError } from './options';
import type { Player } from './play';
import { findTacticTarget, pickBestCard } from './strategy';
import { heroRole, houseRole, leaderRole, type Team } from './teams';

const FREE = 1;
export const TACTIC_IDS = [9001, 9002, 9003];
const TACTIC_INTERVAL_TICKS = 30;
/** Ticks between two looks for a crowd: whoever watches sees one within half a second. */
const CROWD_CHECK_TICKS = 8;

export function levelParam(
  team: Team,
  chapterId: number,
  seed: number,
  tactics = TACTIC_IDS,
): BattleEnterParam {
  if (ChapterData.getChapterRefreshCfgs(chapterId).size === 0)
    throw new UsageError(`There is no level ${chapterId}.`);
  const heroes = team.heroes.map((id, i) => heroRole(id, team, PLAYER, i + 1));
  const size = heroes.length;
  return {
    modeType: ModeType.chapter,
    battleId: 1,
    randInfo: randInfo(seed),
    modeData: { chapterId, maxSpeedRatio: 2 },
    specialRuleList: [EXTRA_REFRESH_RULE],
    campInfo: {
      [PLAYER]: {
        campId: PLAYER,
        teamId: PLAYER,
        userId: 1,
        rogueEventList: rowsOf('unitUnlockSetting')
          .filter(({ rogueCardId, unlockLv }) => rogueCardId > 0 && unlockLv <= team.level)
          .map(({ rogueCardId }) => rogueCardId),
        roleInfoList: [
          ...heroes,
          houseRole(team.level, PLAYER, size + 1),
          leaderRole(PLAYER, size + 2, team.level, tactics),
        ],
      },
      [ENEMY]: { campId: ENEMY, teamId: ENEMY, userId: -1, roleInfoList: [] },
    },
  };
}

export interface PlayStyle {
  /** rarest: heroes first, then the rarest card. any: whatever comes. fitting: what helps those on the field most. */
  cards: 'rarest' | 'any' | 'fitting';
  /** anywhere: at anybody, every two seconds. aimed: where and when a tactic is worth it. */
  tactics: 'anywhere' | 'aimed' | 'never';
  /** Swaps heroes now and then. */
  restless?: boolean;
}
export const AVERAGE_PLAYER: PlayStyle = { cards: 'rarest', tactics: 'anywhere' };
export const RANDOM_PLAYER: PlayStyle = { cards: 'any', tactics: 'anywhere', restless: true };
/** A player who thinks. He knows only what a person can see, not what comes. */
export const SKILLED_PLAYER: PlayStyle = { cards: 'fitting', tactics: 'aimed' };

/**
 * Plays a battle by habits. What it does at random has a seed of its own, so that the battle's draws stay what they
 * are.
 */
export class SimulatedPlayer implements Player {
  private readonly _random: RandomUtil;
  private _offered = false;
  private _dice = false;
  private _listens = false;

  constructor(
    seed: number,
    private readonly _habits: PlayStyle = AVERAGE_PLAYER,
  ) {
    this._random = randomFrom(seed);
  }

  act(scene: BattleScene, tick: number): void {
    const record = scene.battleModel.getModel('recordModel');
    const rogue = scene.battleModel.getModel('cardModel');
    if (!this._listens) this.listen(scene, rogue);
    if (this._dice) {
      this._dice = false;
      record.tryTriggerBtn(PLAYER, Control.diceRolled, 0);
    } else if (this._offered) {
      this._offered = false;
      const place = this.choose(scene, rogue);
      if (place < 0) record.tryTriggerBtn(PLAYER, Control.refreshCards, FREE);
      else record.tryTriggerBtn(PLAYER, Control.pickCard, place);
    }
    const { tactics, restless } = this._habits;
    if (tactics === 'anywhere' && tick % TACTIC_INTERVAL_TICKS === 0) this.useRandomTactic(scene, record);
    if (tactics === 'aimed' && tick % CROWD_CHECK_TICKS === 0) this.aimTactics(scene, record);
    if (restless && tick % 97 === 0) record.tryTriggerBtn(PLAYER, Control.swapHeroes, this.draw(700));
  }

  private listen(scene: BattleScene, rogue: RogueModel): void {
    this._listens = true;
    // The first offer comes with the first tick.
    this._offered = rogue.eventRefreshMgr.isRogueLock;
    scene.dispatcher.on('BattleRogueEvent_trigger_rouge', ({ data }: AppEvent<{ empty?: boolean }>) => {
      this._offered = !data?.empty;
    });
    scene.dispatcher.on('battlerogueevent_trigger_rouge_refresh_card', () => {
      this._offered = true;
    });
    scene.dispatcher.on('BattleRogueEvent_play_rogue_num', () => {
      this._dice = true;
    });
  }
  private draw(count: number): number {
    return Math.floor(this._random.nextFloat() * count);
  }
  private choose(scene: BattleScene, rogue: RogueModel): number {
    const cards = rogue.getCards();
    if (this._habits.cards === 'any') return this.draw(cards.length);
    if (this._habits.cards === 'fitting')
      return pickBestCard(scene, cards, rogue.specialRule.getRefreshesLeft(false) > 0);
    const worth = cards.map((card) => (card ? (card.cardType === CardKind.hero ? 100 : 0) + card.card : -1));
    return worth.indexOf(Math.max(...worth));
  }
  private useRandomTactic(scene: BattleScene, record: RecordModel): void {
    const roles = scene.battleModel.getModel('roleModel');
    const foes = roles.aliveOfCamp(ENEMY).filter((role) => !role.getInfo().isHouse);
    const aim = foes[this.draw(foes.length)]?.getInfo().getPosition();
    if (!aim) return;
    const tactics = roles.getLeader(PLAYER)?.getInfo().skillInfoCntlr.getSkillInfoList() ?? [];
    if (tactics.length === 0) return;
    const { skillId } = tactics[this.draw(tactics.length)];
    record.tryTriggerBtn(PLAYER, Control.leaderSkill, `${skillId}#${Math.round(aim.x)}_${Math.round(aim.y)}`);
  }
  private aimTactics(scene: BattleScene, record: RecordModel): void {
    const leader = scene.battleModel.getModel('roleModel').getLeader(PLAYER)?.getInfo();
    if (!leader) return;
    const skills = scene.battleModel.getModel('skillModel');
    for (const skill of skills.getRoleAllSkillInfo(leader.id)) {
      const aim = skill.checkSkillCdFinish() && findTacticTarget(scene, skill.skillId);
      if (aim)
        record.tryTriggerBtn(PLAYER, Control.leaderSkill, skills.writeSkillUseParam(skill.skillId, aim));
    }
  }
}
