// The first weeks of a player: fights level after level, takes what the server's rules give, and spends it as most
// people would. It shows how fast the campaign goes on, and where it gets stuck.

import { Clock } from '../../server/clock';
import { setQuiet } from '../../server/log';
import { endLevel } from '../../server/rules/battle/levelEnd';
import { counterOf } from '../../server/rules/ground/counters';
import { countOf, drawBoxes, give, pay } from '../../server/rules/ground/materials';
import { mainLevel } from '../../server/rules/ground/modules';
import { campLevel, heroStrength } from '../../server/rules/ground/strength';
import { testGame } from '../../server/testing/game';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { Chests, Global, Heroes, Mails, Medal, Tactics } from '../../src/data/cells';
import { HeroData } from '../../src/data/heroData';
import { rowsOf } from '../../src/data/tables';
import { useContent } from './content';
import { CardPlayer } from './level';
import { play } from './play';

const HOUR = 3_600_000;
/** Three visits a day. */
const BREAK = 8 * HOUR;
/** Lost battles after which somebody puts the game away until the next visit. */
const PATIENCE = 3;
const HOUSE = 6;
const TEAM_SIZE = 5;
const SAME_CAREER = 2;
const TICKET = 3;
const CHEST = 3;

interface Passed {
  level: number;
  day: number;
  /** Battles that this level has taken, the won one included. */
  tries: number;
  seconds: number;
  housePercent: number;
  /** Levels of the camps in use, the house last. */
  camps: number[];
  stars: number[];
}

export class Campaign {
  private readonly _game = testGame();
  private readonly _started = Clock.now();
  private readonly _claimed = new Set<number>();

  private constructor(private _seed: number) {}

  static async begin(seed: number): Promise<Campaign> {
    setQuiet(true);
    const campaign = new Campaign(seed);
    // The first turn brings what everybody begins with, and the tables that were built last.
    campaign._game.change(() => {});
    await useContent();
    return campaign;
  }
  private get player() {
    return this._game.player;
  }
  /** True when the server has agreed. */
  private do(name: Parameters<typeof this._game.ask>[0], request: object = {}): boolean {
    return this._game.ask(name, request).result === 0;
  }

  /** Up to that level, or as far as it gets in so many battles for one. */
  *run(last: number, mostTries = 60): Generator<Passed> {
    this.grow();
    for (let tries = 1; mainLevel(this.player) < last && tries <= mostTries; tries++) {
      const level = mainLevel(this.player) + 1;
      const result = this.fight(level);
      if (result?.won) {
        yield { ...result, level, tries, ...this.state() };
        tries = 0;
      }
      if (result) this.grow();
      else tries--;
      if (!result || (!result.won && tries % PATIENCE === 0)) this.rest();
    }
  }

  /** Null without stamina. */
  private fight(chapterId: number) {
    const answer = this._game.ask('MainLevelFightStart', { clientVersion: '', chapterId });
    if (answer.result !== 0) return null;
    const param: BattleEnterParam = JSON.parse(answer.fightStartParam.getJsonStr());
    param.randInfo.s = ++this._seed;
    const { end, battleMs, winCamp } = play(param, { player: new CardPlayer(this._seed) });
    this._game.change((turn) => void endLevel(turn, param, end));
    return { won: winCamp === 1, seconds: Math.round(battleMs / 1000), housePercent: end.houseHpPer };
  }

  private state() {
    const heroes = this.team();
    const careers = [...new Set(heroes.map((id) => HeroData.getHeroCfg(id)!.heroType))].sort();
    return {
      day: 1 + Math.floor((Clock.now() - this._started) / (24 * HOUR)),
      camps: [...careers, HOUSE].map((camp) => campLevel(this.player, camp)),
      stars: heroes.map((id) => this.player.get(Heroes.at(id))!.heroStar),
    };
  }

  private rest(): void {
    Clock.move(BREAK);
    this.do('UserSign');
    this.do('AdventureAutoSendHero');
    for (const place of [1, 2, 3, 4]) {
      this.do('AdventureTakeReward', { adventureId: place });
      this.do('AdventureLevelUp', { adventureId: place });
    }
    for (let i = 0; i < 5; i++) this.do('MainLevelSweep');
    this.do('MedalTakeDailyReward', { medalLevel: this.player.get(Medal.level) });
    this._claimed.clear();
    this.grow();
  }

  private grow(): void {
    this.claim();
    while (
      countOf(this.player, 2, TICKET) > 0 &&
      this.do('Lottery', { lotteryType: 1, count: 1, adFlag: 0 })
    );
    for (const id of this.player.ids(Heroes)) while (this.do('HeroUpStar', { heroId: id, autoFlag: 0 }));
    const tactics = this.player.ids(Tactics).filter((id) => this.player.get(Tactics.at(id)).level);
    const team = { formationId: 0, formationName: '', heroIdList: this.team() };
    while (!this.do('FormationUpdate', { ...team, skillIdList: tactics }) && tactics.length > 0)
      tactics.pop();
    for (const equip of ['EquipmentEquip', 'EquipmentLevelUp'] as const)
      this.do(equip, { oneKeyFlag: 1, equipmentId: 0 });
    for (const { id } of rowsOf('forgeSetting')) this.do('ForgeUpgradeTechnology', { techId: id });
    const careers = this.team().map((id) => HeroData.getHeroCfg(id)!.heroType);
    let grew = true;
    while (grew) {
      const camps = [...new Set([...careers, HOUSE])].sort(
        (a, b) => campLevel(this.player, a) - campLevel(this.player, b),
      );
      grew = camps.some((campId) => this.do('CampUpgrade', { campId, oneKeyFlag: 0 }));
    }
  }

  /** Everything that lies ready. */
  private claim(): void {
    const { player } = this;
    const level = mainLevel(player);
    this.do('MainLevelTakeChapterReward', { chapterId: [level / 10] });
    for (const place of [1, 2, 3])
      this.do('MainLevelTakeStarReward', { starRewardId: [(level - 1) * 3 + place] });
    const due = (task: { id: number; type: number; demand: number }): boolean =>
      !this._claimed.has(task.id) && counterOf(player, task.type) >= task.demand;
    for (const [table, name] of [
      ['dailyTaskSetting', 'DailyTaskComplete'],
      ['achiveTaskSetting', 'AchievementComplete'],
      ['medalTaskSetting', 'MedalTaskComplete'],
      ['fightSkillTaskSetting', 'SkillTaskComplete'],
    ] as const)
      for (const task of rowsOf(table).filter(due))
        if (this.do(name, { taskId: task.id })) this._claimed.add(task.id);
    this.do('MedalLevelUp');
    for (const id of player.ids(Mails)) this.do('GenGetMailReward', { mailIds: [id] });
    for (const id of player.ids(Chests)) {
      const count = countOf(player, CHEST, id);
      if (count === 0) continue;
      this._game.change((turn) => {
        pay(turn, `${CHEST}:${id}:${count}`);
        give(turn, drawBoxes(id, count));
      });
    }
  }

  /** The strongest five, as the rules allow. */
  private team(): number[] {
    const careers: number[] = [];
    return this.player
      .get(Global.heroKinds)
      .map((id) => ({
        id,
        career: HeroData.getHeroCfg(id)!.heroType,
        power: heroStrength(this.player, id).power,
      }))
      .sort((a, b) => b.power - a.power)
      .filter(({ career }) => {
        if (careers.filter((each) => each === career).length >= SAME_CAREER) return false;
        careers.push(career);
        return true;
      })
      .slice(0, TEAM_SIZE)
      .map(({ id }) => id);
  }

  close(): void {
    this._game.close();
  }
}
