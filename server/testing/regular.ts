// Somebody who plays every day, through the game's own services: claims what is lit, fights, and spends what the
// battles have brought as the screens offer it. Never pays.

import { PLAYER } from '../../src/battle/define/camps';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { careers, HOUSE, sameFormationCareerNum, TeamMaxHeroNum } from '../../src/data/careers';
import { countedMaterials, EquipSlots, Medal, ResearchLevels, Tower } from '../../src/data/cells';
import { GemData } from '../../src/data/equipData';
import { LotteryType } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { BattleRogueData, ChallengeAbyssData, ChapterData, LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { BOX_CONFIG_ID, MineTool } from '../../src/data/mine';
import { rowsOf, settingsOf, splitNumbers } from '../../src/data/tables';
import { TaskKind } from '../../src/data/taskTypes';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { canAfford } from '../../src/game/services/featureService';
import { isModuleOpen } from '../../src/game/services/moduleOpenService';
import { ProtoSendHelper } from '../../src/projectCore/net/sendHelpers';
import type { VerifiedEnd } from '../rules/battle/battleReplay';
import { endBattle } from '../rules/battle/results';
import { allLeaves, isDue, PRESSES } from './badges';
import type { testGame } from './game';
import { pressWhile, type startServices } from './services';

const net = ProtoSendHelper.instance;
const ORE = [4, 5];
/** Defeats by the next level before somebody leaves it for this visit. */
const PATIENCE = 3;
/** Whose team has grown by so much climbs higher. */
const STRONGER = 1.05;
/** Nobody comes for less, also when no new level can be won. */
const WINS_A_VISIT = 3;
/** Victories in a row before somebody looks at what they have brought. */
const SPREE = 3;
/** What is lit anew by what was claimed is claimed too. */
const ROUNDS = 4;
const BY_VIDEO = 1;
/** The store that sells what buildings need. */
const SUPPLIES = 2;

const rarityOf = (card: number): number => BattleRogueData.getRogueOptionCfg(card)!.card;

export interface Habits {
  videos: boolean;
  /**
   * Gold goes into the camps before anything else, and diamonds into new heroes. Otherwise everybody has his turn, and
   * diamonds buy what the camps wait for.
   */
  campsFirst?: boolean;
  /** Whoever was beaten by a level brings those who do well there. */
  suits?(career: number, level: number): number;
  /** Plays a battle to its end. This level may have beaten the player before. */
  fight(param: BattleEnterParam, beaten: boolean): VerifiedEnd;
}

export class Regular {
  /** Of this visit. */
  private _wins = 0;
  protected day = 0;
  /** By the next level, since the last one was won. */
  private _defeats = 0;
  /** Floors of the last run up the tower that was really fought, and the team's power then. */
  private _climbed = { power: 0, ends: [] as VerifiedEnd[] };
  /** The last victory: known levels are won like that again. */
  private _victory: VerifiedEnd | null = null;

  constructor(
    protected readonly game: ReturnType<typeof testGame>,
    protected readonly client: ReturnType<typeof startServices>,
    private readonly _habits: Habits,
  ) {}

  protected owns(item: number): number {
    return this.game.player.get(countedMaterials[MaterialType.ITEM]!.at(item));
  }

  /** One sitting; the time between two of them is the caller's. */
  visit(day: number): void {
    this._wins = 0;
    this.day = day;
    this.client.wait();
    this.claim();
    this.fightOn();
    this.sweep();
    this.climb();
    this.dig();
    this.claim();
  }

  private fightOn(): void {
    const levels = serviceOf('LevelService');
    for (let fought = 1, lost = 0; lost < PATIENCE && this.hasStamina(); fought++) {
      const level = levels.getNextLevelId();
      if (level === levels.getCurrLevel()) break;
      const won = this.fight(level);
      this._defeats = won ? 0 : this._defeats + 1;
      if (!won) lost++;
      // Whoever was beaten looks for help.
      if (!won || fought % SPREE === 0) this.claim();
      else this.grow();
    }
    while (this._wins < WINS_A_VISIT && this._victory && this.hasStamina())
      if (!this.fight(levels.getCurrLevel(), this._victory)) return;
  }
  private get power(): number {
    return serviceOf('HeroService').currSelectTeamFormationHeroList.reduce(
      (sum, hero) => sum + hero.power,
      0,
    );
  }
  private hasStamina(): boolean {
    const { cost } = LevelData.getInfoById(serviceOf('LevelService').getNextLevelId())!;
    const stamina = serviceOf('BuyStaminaService');
    if (this.owns(Item.stamina) >= cost) return true;
    if (!this._habits.videos || stamina.getEnergBuyCount(BY_VIDEO) >= stamina.getMaxBuyCount(BY_VIDEO))
      return false;
    stamina.reqEnergyBuyReward(BY_VIDEO, () => {});
    return this.owns(Item.stamina) >= cost;
  }
  /** Of a known level the end is known too. */
  protected fight(level: number, known?: VerifiedEnd): boolean {
    const end = this.play(
      () => serviceOf('BattleEventService').requestBattle((done) => net.MainLevelFightStart('', level, done)),
      known,
    );
    if (end?.winCampId !== PLAYER) return false;
    this._wins++;
    this._victory = end;
    const levels = serviceOf('LevelService');
    if (this._habits.videos && levels.doubleAdCount < ChapterData.barrierConstantCfg.doubleRewardTimes)
      levels.reqMainLevelTakeAdReward();
    return true;
  }
  private play(ask: () => void, known?: VerifiedEnd): VerifiedEnd | null {
    let end: VerifiedEnd | null = null;
    serviceOf('BattleEventService').enterBattle = (text) => {
      const param: BattleEnterParam = JSON.parse(text);
      const fought = known ?? this._habits.fight(param, this._defeats > 0);
      this.end(param, fought);
      end = fought;
    };
    ask();
    return end;
  }

  /** Answers what it has brought. */
  protected end(param: BattleEnterParam, end: VerifiedEnd): string {
    this.game.change((context) => endBattle(context, param, end));
    const { verdict } = this.game.player.profile.battle!;
    if (!verdict) throw new Error('the end of a battle is refused');
    return verdict.rewards;
  }

  private sweep(): void {
    const levels = serviceOf('LevelService');
    if (!isModuleOpen(ModuleId.LevelSweep)) return;
    const forVideo = splitNumbers(settingsOf('initializeSetting').wipeoutCost);
    const max = this._habits.videos ? forVideo.length : forVideo.indexOf(1);
    pressWhile(
      () => levels.getTodaySweepNum() < max && this.hasStamina(),
      () => levels.reqMainLevelSweep(() => {}),
    );
  }

  /** All tickets are used; whoever has hardly grown gets as far as the last time. */
  private climb(): void {
    const tower = serviceOf('ChallengeAbyssService');
    const heroes = serviceOf('HeroService');
    const strongest = heroes
      .sortHeros([...heroes.currSelectTeamFormationHeroList])
      .slice(0, ChallengeAbyssData.constantCfg.heroNum)
      .map(({ heroID }) => heroID);
    if (!isModuleOpen(ModuleId.ChallengeAbyss)) return;
    const isStronger = this.power > this._climbed.power * STRONGER;
    if (isStronger) this._climbed = { power: this.power, ends: [] };
    pressWhile(
      () => tower.checkState(),
      () => {
        tower.gameStart();
        tower.gamePickBattleHero(strongest);
        const known = this._climbed.ends.slice(-2);
        const ends: VerifiedEnd[] = [];
        do {
          while (tower.rougeEventNum < tower.rougeEventMaxNum && tower.rougeEventList.length > 0)
            tower.gamePickRogueEvent(
              tower.rougeEventList.toSorted((a, b) => rarityOf(b) - rarityOf(a)).slice(0, 1),
            );
          const end = this.play(() => tower.gameBattleStart(), known[ends.length]);
          if (end) ends.push(end);
        } while (ends.at(-1)?.winCampId === PLAYER);
        this._climbed.ends = ends;
      },
    );
  }

  /** Ore and boxes first, else further down. */
  private dig(): void {
    const mine = serviceOf('MineCaveService');
    if (!isModuleOpen(ModuleId.MineCave)) return;
    mine.reqMineCheckAndRewardPickaxe();
    for (const [item, tool] of [
      [Item.bomb, MineTool.BOMB],
      [Item.drill, MineTool.MANIS],
      [Item.pick, MineTool.PICKAXE],
      [Item.sparePick, MineTool.PICKAXE],
    ] as const)
      while (this.owns(item) > 0) {
        const fields = [...mine.getGridsData().values()].flat().filter(({ reachable }) => reachable);
        const box = fields.find(({ configId, brokenNum }) => configId === BOX_CONFIG_ID && brokenNum > 0);
        const needsHole = tool !== MineTool.PICKAXE;
        const [best] = fields
          .filter(({ configId, brokenNum }) =>
            needsHole ? brokenNum === 0 : brokenNum > 0 && configId !== BOX_CONFIG_ID,
          )
          .sort(
            (a, b) =>
              Number(ORE.includes(b.configId)) - Number(ORE.includes(a.configId)) || b.depth - a.depth,
          );
        const [at, how] = box ? [box, MineTool.GAIN_BOX] : [best, tool];
        if (!at) break;
        let failed = false;
        mine.reqMineBlock(how, at.depth, at.index, (result) => {
          failed = result !== 0;
        });
        if (failed) break;
      }
  }

  // ---- What waits to be taken

  /** Something that promises a reward; checks may look whether it comes. */
  take(_what: string, _promised: string, work: () => void): void {
    work();
  }
  private claim(): void {
    const calendar = serviceOf('SignInService');
    if (isModuleOpen(calendar.getModuleId()) && !calendar.todayIsSign) {
      const { reward } = calendar.dailySignConfigs[calendar.dailySignDay];
      this.take(`day ${calendar.dailySignDay} of the calendar`, reward, () => calendar.reqSign());
    }
    const tasks = serviceOf('TaskService');
    for (const kind of Object.values(TaskKind))
      for (const { id, cfg, haveReward } of tasks.getTasks(kind)) {
        if (!haveReward || !isModuleOpen(ModuleId.Task)) continue;
        this.take(`task ${cfg.des}`, cfg.reward, () =>
          kind === TaskKind.daily ? tasks.getDailyTaskReward(id) : tasks.getAchiveTaskReward(id),
        );
      }
    const mails = serviceOf('MailService');
    for (const mail of mails.getMailList())
      if (!mail.hasGotAward && mail.attachment)
        this.take(`mail ${mail.title}`, mail.attachment, () => mails.gainMailRewards([mail.id]));
    const outposts = serviceOf('AdventureService');
    for (const { adventureId: id } of outposts.ventureHouseList)
      if (outposts.ventureIsOpen(id) && outposts.getHouseResStorageDuration(id) > 3_600_000)
        outposts.getReward(id);
    if (this._habits.campsFirst) this.train();
    // They pay for themselves.
    PRESSES.VENTURE_HOUSE(0);
    this.grow();
    for (let round = 0, sent = -1; round < ROUNDS && sent !== this.client.sent.length; round++) {
      sent = this.client.sent.length;
      for (const leaf of allLeaves()) {
        if (!isDue(leaf)) continue;
        if (this._habits.campsFirst) this.train();
        this.take(leaf.name, '', () => PRESSES[leaf.name](leaf.item ?? 0, this._habits.videos));
      }
    }
    this.client.wait();
    this.grow();
  }

  // ---- What is bought with it

  private grow(): void {
    this.chooseTeam();
    this.train();
    this._habits.campsFirst ? this.draw() : this.buySupplies();
    const equips = serviceOf('EquipService');
    if (isModuleOpen(ModuleId.RoleEquip)) {
      if (equips.haveBetterEquip) equips.reqWearEquip(true, -1);
      const old = equips.packageEquips.map(({ gId }) => gId);
      if (old.length > 0) equips.reqRecycleEquip(old);
    }
    const gems = serviceOf('GemService');
    if (!isModuleOpen(ModuleId.RoleGem)) return;
    if (gems.getQuickCombineCosts().length > 0) gems.reqMergeGem();
    // What has no place may have one with another effect.
    const washed = () =>
      gems.packageGems.find(
        ({ quality, isBest, material }) =>
          quality >= GemData.defaultCfg.refineQuality && !isBest && canAfford(material.basicCfg?.refineCost),
      );
    pressWhile(
      () => washed() !== undefined,
      () => gems.reqWashGem(washed()!.gId),
    );
  }
  private draw(): void {
    const tavern = serviceOf('LotteryService');
    pressWhile(
      () => isModuleOpen(tavern.getModuleId()) && tavern.getLotteryInfo(LotteryType.Normal)!.moneyCost1Enough,
      () => tavern.lottery(LotteryType.Normal, 1, false),
    );
  }
  /** What the weakest building waits for. */
  private buySupplies(): void {
    const castle = serviceOf('CastleService');
    const shop = serviceOf('ShopService');
    while (isModuleOpen(ModuleId.Shop)) {
      const [weakest] = castle.castleInfo
        .filter(({ open, costExp }) => open && costExp)
        .sort((a, b) => a.lv - b.lv);
      const missing = weakest?.costExpEnough ? weakest.costGold : weakest?.costExp;
      const goods = shop
        .getGoodsListByStoreType(SUPPLIES)
        .find(
          ({ id, itemsId }) => !shop.hasReachedLimit(id) && itemsId.startsWith(`${missing?.bonusKey()}:`),
        );
      if (!goods || !canAfford(goods.needItems)) break;
      shop.buyShopItem(goods.id, 1);
      this.train();
    }
  }
  /** Building by building, the lowest first. */
  private train(): void {
    const castle = serviceOf('CastleService');
    const next = () => castle.castleInfo.filter(({ canUp }) => canUp).sort((a, b) => a.lv - b.lv)[0];
    pressWhile(
      () => next() !== undefined,
      () => castle.levelUp(next().id, 0),
    );
  }
  /** The strongest, as the rules allow. */
  private chooseTeam(): void {
    const heroes = serviceOf('HeroService');
    const level = serviceOf('LevelService').getNextLevelId();
    const suits = (this._defeats > 0 && this._habits.suits) || (() => 1);
    const careers: number[] = [];
    const best = heroes.allHeroList
      .map((hero) => ({ hero, worth: hero.power * suits(hero.career, level) }))
      .sort((a, b) => b.worth - a.worth)
      .map(({ hero }) => hero)
      .filter(({ career }) => {
        if (careers.filter((each) => each === career).length >= sameFormationCareerNum) return false;
        careers.push(career);
        return true;
      })
      .slice(0, TeamMaxHeroNum)
      .map(({ gId }) => gId);
    const team = heroes.currSelectTeamFormationInfo;
    if (best.every((gId) => team.heroIdList.includes(gId))) return;
    net.FormationUpdate(team.formationId, team.formationName, best, team.skillList, () => {});
  }

  // ---- How far it has come

  get state() {
    const { player } = this.game;
    const castle = serviceOf('CastleService');
    const outposts = serviceOf('AdventureService');
    const heroes = serviceOf('HeroService');
    const level = serviceOf('LevelService').getCurrLevel();
    const bag = [countedMaterials[MaterialType.MONEY]!, countedMaterials[MaterialType.ITEM]!].flatMap(
      (cells, i) => player.all(cells).map(([id, count]): [string, number] => [`${i + 1}:${id}`, count]),
    );
    return {
      level,
      /** Those that are announced. */
      features: rowsOf('moduleOpenSetting').filter((row) => row.reward === 1 && isModuleOpen(row.id)).length,
      tower: player.get(Tower.top),
      /** The house last. */
      camps: [...careers, HOUSE].map((id) => castle.getHeroLvByJob(id)),
      heroes: heroes.allHeroList.length,
      /** Of all heroes. */
      stars: heroes.allHeroList.reduce((sum, { starCur }) => sum + starCur, 0),
      research: player.all(ResearchLevels).reduce((sum, [, steps]) => sum + steps, 0),
      outposts: outposts.ventureHouseList.map((house) => house.adventureLevel),
      power: this.power,
      places: player.all(EquipSlots).map(([, slot]) => slot.equipmentLevel),
      medal: player.get(Medal.level),
      bag: Object.fromEntries(bag),
    };
  }
}
