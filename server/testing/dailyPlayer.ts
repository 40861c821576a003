// Simulates a free player who plays every day through the game's services: claims rewards, fights, and spends
// everything on upgrades.

import { HOUR_MS } from '../../src/base/dateUtil';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { BattleRogueData } from '../../src/data/cardData';
import { careers, HOUSE, sameFormationCareerNum, TeamMaxHeroNum } from '../../src/data/careers';
import { GemData } from '../../src/data/equipData';
import { LotteryType } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { ChallengeAbyssData, ChapterData, LevelData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { CHEST_CONFIG_ID, MineTool } from '../../src/data/mine';
import {
  countedMaterials,
  EquipmentSlots,
  Medal,
  type MineCell,
  ResearchLevels,
  Tower,
} from '../../src/data/storedValues';
import { rowsOf, settingsOf, splitNumbers } from '../../src/data/tables';
import { TaskCategory } from '../../src/data/taskTypes';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { canAfford } from '../../src/game/services/featureService';
import { isFeatureUnlocked } from '../../src/game/services/moduleOpenService';
import { StaminaPayment } from '../../src/game/services/player/buyStaminaService';
import { RequestScope } from '../../src/game/services/requestScope';
import { ProtoSendHelper } from '../../src/projectCore/net/sendHelpers';
import type { VerifiedResult } from '../rules/battle/battleReplay';
import { endBattle } from '../rules/battle/results';
import { BADGE_ACTIONS, getBadgeLeaves, isDue } from './badges';
import type { TestGame } from './game';
import { repeatWhile, type TestClient } from './services';

const net = ProtoSendHelper.instance;
const ORE_KINDS = [4, 5];
/** Tools for the mine in the order of their use, by the item that they use up. */
const MINE_TOOLS = [
  [Item.bomb, MineTool.BOMB],
  [Item.drill, MineTool.MANIS],
  [Item.pickaxe, MineTool.PICKAXE],
  [Item.sparePickaxe, MineTool.PICKAXE],
] as const;
/** Defeats in a session before the player stops trying the next level. */
const MAX_DEFEATS = 3;
/** The player fights in the tower again after the team's power has grown by this factor. */
const TOWER_RETRY_FACTOR = 1.05;
/** Minimum victories per session. Known levels are repeated if no new one can be won. */
const MIN_WINS_PER_SESSION = 3;
/** Battles after which the player claims rewards. */
const BATTLES_BETWEEN_CLAIMS = 3;
/** Rounds of claiming rewards, because claimed rewards can unlock further ones. */
const CLAIM_ROUNDS = 4;
/** ID of the shop that sells materials for buildings. */
const SUPPLY_SHOP_ID = 2;

const isOre = ({ configId }: MineCell): boolean => ORE_KINDS.includes(configId);
const isChest = ({ configId }: MineCell): boolean => configId === CHEST_CONFIG_ID;
const isEmpty = ({ brokenNum }: MineCell): boolean => brokenNum === 0;
const rarityOf = (card: number): number => BattleRogueData.getRogueOptionCfg(card)!.card;

export interface DailyPlayerOptions {
  /** Watches rewarded ads. */
  watchesAds: boolean;
  /**
   * Spends gold on camps first, and diamonds on new heroes. Otherwise gold is spread over all upgrades, and diamonds
   * buy materials for the camps.
   */
  upgradesCampsFirst?: boolean;
  /** Rates how well a career performs in a level. After a defeat the team is chosen by this. */
  rateCareer?(career: number, level: number): number;
  /** Simulates a battle to its end. */
  fight(param: BattleConfig, hasLostBefore: boolean): VerifiedResult;
}

export class DailyPlayer {
  /** Victories in this session. */
  private _wins = 0;
  protected day = 0;
  /** True if the player has lost the last fight for a new level, maybe in an earlier session. */
  private _hasLostNextLevel = false;
  /** Results of the last simulated tower run, and the team's power at that time. */
  private _towerRun = { power: 0, ends: [] as VerifiedResult[] };
  /** The last victory. Repeated levels reuse its result. */
  private _lastVictory: VerifiedResult | null = null;

  constructor(
    protected readonly game: TestGame,
    protected readonly client: TestClient,
    private readonly _habits: DailyPlayerOptions,
  ) {}

  protected owns(item: number): number {
    return this.game.player.get(countedMaterials[MaterialType.ITEM]!.byId(item));
  }

  /** Plays one session. The caller has to advance the time between sessions. */
  playSession(day: number): void {
    this._wins = 0;
    this.day = day;
    this.client.wait();
    this.claim();
    this.fightNextLevels();
    this.repeatWonLevel();
    this.sweep();
    this.playTower();
    this.digMine();
    this.claim();
  }

  /** Fights for new levels until the player has lost too often or has no stamina. */
  private fightNextLevels(): void {
    const levels = serviceOf('LevelService');
    let battles = 0;
    let defeats = 0;
    while (defeats < MAX_DEFEATS && this.ensureStamina()) {
      const level = levels.getNextLevelId();
      if (level === levels.getCurrLevel()) return; // The player has won the last level.
      const hasWon = this.fight(level);
      this._hasLostNextLevel = !hasWon;
      battles++;
      if (!hasWon) defeats++;
      // Look for upgrades after a defeat.
      if (!hasWon || battles % BATTLES_BETWEEN_CLAIMS === 0) this.claim();
      else this.buyUpgrades();
    }
  }
  /** Repeats the last won level until the session has enough victories. Reuses the result to save time. */
  private repeatWonLevel(): void {
    const level = serviceOf('LevelService').getCurrLevel();
    let hasWon = true;
    while (hasWon && this._lastVictory && this._wins < MIN_WINS_PER_SESSION && this.ensureStamina())
      hasWon = this.fight(level, this._lastVictory);
  }
  private get power(): number {
    return serviceOf('HeroService').currSelectTeamFormationHeroList.reduce(
      (sum, hero) => sum + hero.power,
      0,
    );
  }
  /** Watches an ad if the stamina isn't enough for a battle. Returns false if it still isn't. */
  private ensureStamina(): boolean {
    const { cost } = LevelData.getInfoById(serviceOf('LevelService').getNextLevelId())!;
    if (this.owns(Item.stamina) >= cost) return true;
    const stamina = serviceOf('BuyStaminaService');
    const adsLeft = stamina.getMaxBuyCount(StaminaPayment.ad) - stamina.getEnergBuyCount(StaminaPayment.ad);
    if (!this._habits.watchesAds || adsLeft <= 0) return false;
    stamina.reqEnergyBuyReward(StaminaPayment.ad, () => {});
    return this.owns(Item.stamina) >= cost;
  }
  /**
   * Fights a level. If the result is `known`, the battle isn't simulated. Returns false after a defeat, and if the server
   * doesn't start the battle.
   */
  protected fight(level: number, known?: VerifiedResult): boolean {
    const end = this.play(
      () => serviceOf('BattleEventService').requestBattle((done) => net.MainLevelFightStart('', level, done)),
      known,
    );
    if (end?.winCampId !== PLAYER_CAMP) return false;
    this._wins++;
    this._lastVictory = end;
    const levels = serviceOf('LevelService');
    if (this._habits.watchesAds && levels.doubleAdCount < ChapterData.barrierConstantCfg.doubleRewardTimes)
      levels.reqMainLevelTakeAdReward();
    return true;
  }
  /** Returns null if the server doesn't start the battle. */
  private play(startBattle: () => void, known?: VerifiedResult): VerifiedResult | null {
    let end: VerifiedResult | null = null;
    // The client calls this when the server has started the battle, to open its screen.
    serviceOf('BattleEventService').enterBattle = (text) => {
      const param: BattleConfig = JSON.parse(text);
      const result = known ?? this._habits.fight(param, this._hasLostNextLevel);
      this.end(param, result);
      end = result;
    };
    startBattle();
    return end;
  }

  /** Ends a battle and returns the rewards. */
  protected end(param: BattleConfig, end: VerifiedResult): string {
    this.game.change((context) => endBattle(context, param, end));
    const { outcome } = this.game.player.state.battle!;
    if (!outcome) throw new Error('the end of a battle is rejected');
    return outcome.rewards;
  }

  private sweep(): void {
    const levels = serviceOf('LevelService');
    if (!isFeatureUnlocked(FeatureId.LevelSweep)) return;
    // One value per sweep of the day, such as "0#0#1": 1 if it requires an ad.
    const adRequirements = splitNumbers(settingsOf('initializeSetting').wipeoutCost);
    const maxSweeps = this._habits.watchesAds ? adRequirements.length : adRequirements.indexOf(1);
    repeatWhile(
      () => levels.getTodaySweepNum() < maxSweeps && this.ensureStamina(),
      () => levels.reqMainLevelSweep(() => {}),
    );
  }

  /** Uses all tower tickets. Reuses the results of the last run if the team has hardly grown. */
  private playTower(): void {
    if (!isFeatureUnlocked(FeatureId.ChallengeAbyss)) return;
    const tower = serviceOf('ChallengeAbyssService');
    const heroes = serviceOf('HeroService');
    const strongest = heroes
      .sortHeros([...heroes.currSelectTeamFormationHeroList])
      .slice(0, ChallengeAbyssData.constantCfg.heroNum)
      .map(({ heroID }) => heroID);
    const isStronger = this.power > this._towerRun.power * TOWER_RETRY_FACTOR;
    if (isStronger) this._towerRun = { power: this.power, ends: [] };
    repeatWhile(
      () => tower.checkState(),
      () => this.playTowerRun(strongest),
    );
  }
  /** Fights on floor after floor until the first defeat. */
  private playTowerRun(heroIds: number[]): void {
    const tower = serviceOf('ChallengeAbyssService');
    tower.gameStart();
    tower.gamePickBattleHero(heroIds);
    // This run starts one floor below the record. So its battles are the last two of the last run: a victory and a defeat.
    const knownEnds = this._towerRun.ends.slice(-2);
    const ends: VerifiedResult[] = [];
    do {
      while (tower.rougeEventNum < tower.rougeEventMaxNum && tower.rougeEventList.length > 0) {
        const [rarestCard] = tower.rougeEventList.toSorted((a, b) => rarityOf(b) - rarityOf(a));
        tower.gamePickRogueEvent([rarestCard]);
      }
      const end = this.play(() => tower.gameBattleStart(), knownEnds[ends.length]);
      if (end) ends.push(end);
    } while (ends.at(-1)?.winCampId === PLAYER_CAMP);
    this._towerRun.ends = ends;
  }

  private digMine(): void {
    if (!isFeatureUnlocked(FeatureId.MineCave)) return;
    serviceOf('MineCaveService').reqMineCheckAndRewardPickaxe();
    for (const [item, tool] of MINE_TOOLS) {
      let hasDug = true;
      while (hasDug && this.owns(item) > 0) hasDug = this.dig(tool);
    }
  }
  /** Opens a chest, or else digs for ore or downwards. Returns false if there is nothing to dig. */
  private dig(tool: number): boolean {
    const rows = [...serviceOf('MineCaveService').getGridsData().values()];
    const cells = rows.flat().filter(({ reachable }) => reachable);
    const chest = cells.find((cell) => isChest(cell) && !isEmpty(cell));
    if (chest) return this.useMineTool(MineTool.GAIN_BOX, chest);
    // Bombs and drills need an empty cell.
    const canUseTool = (cell: MineCell): boolean =>
      tool === MineTool.PICKAXE ? !isEmpty(cell) && !isChest(cell) : isEmpty(cell);
    const [bestCell] = cells
      .filter(canUseTool)
      .sort((a, b) => Number(isOre(b)) - Number(isOre(a)) || b.depth - a.depth);
    return bestCell ? this.useMineTool(tool, bestCell) : false;
  }
  /** Returns false if the server rejects the request. */
  private useMineTool(tool: number, { depth, index }: MineCell): boolean {
    let hasSucceeded = true;
    serviceOf('MineCaveService').reqMineBlock(tool, depth, index, (result) => {
      hasSucceeded = result === 0;
    });
    return hasSucceeded;
  }

  // ---- Claiming rewards

  /** Runs an action that promises a reward. Checks can override this to compare the reward. */
  take(_what: string, _promised: string, work: () => void): void {
    work();
  }
  private claim(): void {
    this.signIn();
    this.claimTasks();
    this.claimMails();
    this.emptyOutposts();
    if (this._habits.upgradesCampsFirst) this.upgradeBuildings();
    // Upgrades of outposts pay for themselves.
    BADGE_ACTIONS.VENTURE_HOUSE(0);
    this.buyUpgrades();
    this.followBadges();
    this.client.wait();
    this.buyUpgrades();
  }
  private signIn(): void {
    const calendar = serviceOf('SignInService');
    if (!isFeatureUnlocked(calendar.getModuleId()) || calendar.todayIsSign) return;
    const { reward } = calendar.dailySignConfigs[calendar.dailySignDay];
    this.take(`day ${calendar.dailySignDay} of the calendar`, reward, () => calendar.reqSign());
  }
  private claimTasks(): void {
    const tasks = serviceOf('TaskService');
    for (const kind of Object.values(TaskCategory))
      for (const { id, cfg, haveReward } of tasks.getTasks(kind)) {
        if (!haveReward || !isFeatureUnlocked(FeatureId.Task)) continue;
        this.take(`task ${cfg.des}`, cfg.reward, () =>
          kind === TaskCategory.daily ? tasks.getDailyTaskReward(id) : tasks.getAchiveTaskReward(id),
        );
      }
  }
  private claimMails(): void {
    const mails = serviceOf('MailService');
    for (const mail of mails.getMailList())
      if (!mail.hasGotAward && mail.attachment)
        this.take(`mail ${mail.title}`, mail.attachment, () => mails.gainMailRewards([mail.id]));
  }
  private emptyOutposts(): void {
    const outposts = serviceOf('AdventureService');
    for (const { adventureId: id } of outposts.ventureHouseList)
      if (outposts.ventureIsOpen(id) && outposts.getHouseResStorageDuration(id) > HOUR_MS)
        outposts.getReward(id);
  }
  /** Does what the badges point at, until nothing is left to do. */
  private followBadges(): void {
    for (let round = 0; round < CLAIM_ROUNDS; round++) {
      const sentBefore = this.client.sent.length;
      for (const leaf of getBadgeLeaves()) {
        if (!isDue(leaf)) continue;
        if (this._habits.upgradesCampsFirst) this.upgradeBuildings();
        this.take(leaf.name, '', () => BADGE_ACTIONS[leaf.name](leaf.item ?? 0, this._habits.watchesAds));
      }
      if (this.client.sent.length === sentBefore) return;
    }
  }

  // ---- Spending

  private buyUpgrades(): void {
    this.chooseTeam();
    this.upgradeBuildings();
    if (this._habits.upgradesCampsFirst) this.drawHeroes();
    else this.buySupplies();
    if (isFeatureUnlocked(FeatureId.RoleEquip)) this.replaceEquipment();
    if (isFeatureUnlocked(FeatureId.RoleGem)) this.improveGems();
  }
  /** Wears the best equipment, and recycles all other. */
  private replaceEquipment(): void {
    const equips = serviceOf('EquipService');
    if (equips.haveBetterEquip) equips.reqWearEquip(RequestScope.all, -1);
    const unusedEquips = equips.packageEquips.map(({ gId }) => gId);
    if (unusedEquips.length > 0) equips.reqRecycleEquip(unusedEquips);
  }
  private improveGems(): void {
    const gems = serviceOf('GemService');
    if (gems.getQuickCombineCosts().length > 0) gems.reqMergeGem();
    // Refine unused gems, because another effect may make them useful.
    const findGemToRefine = () =>
      gems.packageGems.find(
        ({ quality, isBest, material }) =>
          quality >= GemData.defaultCfg.refineQuality && !isBest && canAfford(material.basicCfg?.refineCost),
      );
    repeatWhile(
      () => findGemToRefine() !== undefined,
      () => gems.reqWashGem(findGemToRefine()!.gId),
    );
  }
  private drawHeroes(): void {
    const tavern = serviceOf('LotteryService');
    repeatWhile(
      () =>
        isFeatureUnlocked(tavern.getModuleId()) &&
        tavern.getLotteryInfo(LotteryType.Normal)!.moneyCost1Enough,
      () => tavern.lottery(LotteryType.Normal, 1, /* isPaidByAd */ false),
    );
  }
  /** Buys materials for the building with the lowest level. */
  private buySupplies(): void {
    const castle = serviceOf('CastleService');
    const shop = serviceOf('ShopService');
    while (isFeatureUnlocked(FeatureId.Shop)) {
      const [weakest] = castle.castleInfo
        .filter(({ open, costExp }) => open && costExp)
        .sort((a, b) => a.lv - b.lv);
      const missing = weakest?.costExpEnough ? weakest.costGold : weakest?.costExp;
      const goods = shop
        .getGoodsListByStoreType(SUPPLY_SHOP_ID)
        .find(
          ({ id, itemsId }) => !shop.hasReachedLimit(id) && itemsId.startsWith(`${missing?.bonusKey()}:`),
        );
      if (!goods || !canAfford(goods.needItems)) break;
      shop.buyShopItem(goods.id, 1);
      this.upgradeBuildings();
    }
  }
  /** Upgrades buildings, the lowest level first. */
  private upgradeBuildings(): void {
    const castle = serviceOf('CastleService');
    const next = () => castle.castleInfo.filter(({ canUp }) => canUp).sort((a, b) => a.lv - b.lv)[0];
    repeatWhile(
      () => next() !== undefined,
      () => castle.levelUp(next().id, 0),
    );
  }
  /** Selects the strongest team that the rules allow. */
  private chooseTeam(): void {
    const heroes = serviceOf('HeroService');
    const level = serviceOf('LevelService').getNextLevelId();
    const rateCareer = (this._hasLostNextLevel && this._habits.rateCareer) || (() => 1);
    const rankedHeroes = heroes.allHeroList
      .map((hero) => ({ hero, worth: hero.power * rateCareer(hero.career, level) }))
      .sort((a, b) => b.worth - a.worth)
      .map(({ hero }) => hero);
    const chosenHeroes: typeof rankedHeroes = [];
    for (const hero of rankedHeroes) {
      const sameCareerCount = chosenHeroes.filter(({ career }) => career === hero.career).length;
      if (sameCareerCount < sameFormationCareerNum) chosenHeroes.push(hero);
      if (chosenHeroes.length === TeamMaxHeroNum) break;
    }
    const heroIds = chosenHeroes.map(({ gId }) => gId);
    const team = heroes.currSelectTeamFormationInfo;
    if (heroIds.every((gId) => team.heroIdList.includes(gId))) return;
    net.FormationUpdate(team.formationId, team.formationName, heroIds, team.skillList, () => {});
  }

  // ---- Progress

  get state() {
    const { player } = this.game;
    const castle = serviceOf('CastleService');
    const outposts = serviceOf('AdventureService');
    const heroes = serviceOf('HeroService');
    const level = serviceOf('LevelService').getCurrLevel();
    const inventory = [countedMaterials[MaterialType.MONEY]!, countedMaterials[MaterialType.ITEM]!].flatMap(
      (storedCounts, i) =>
        player.entries(storedCounts).map(([id, count]): [string, number] => [`${i + 1}:${id}`, count]),
    );
    return {
      level,
      /** Number of unlocked features that are announced to the player. */
      featureCount: rowsOf('moduleOpenSetting').filter((row) => row.reward === 1 && isFeatureUnlocked(row.id))
        .length,
      towerFloor: player.get(Tower.highestFloor),
      /** Levels of the camps, then of the house. */
      camps: [...careers, HOUSE].map((id) => castle.getHeroLvByJob(id)),
      heroes: heroes.allHeroList.length,
      /** Total of all heroes. */
      stars: heroes.allHeroList.reduce((sum, { starCur }) => sum + starCur, 0),
      research: player.entries(ResearchLevels).reduce((sum, [, steps]) => sum + steps, 0),
      outposts: outposts.ventureHouseList.map((house) => house.adventureLevel),
      power: this.power,
      equipLevels: player.entries(EquipmentSlots).map(([, slot]) => slot.equipmentLevel),
      medal: player.get(Medal.level),
      inventory: Object.fromEntries(inventory),
    };
  }
}
