import type { OutpostRow } from './rows';
import { cacheByTables, groupBy, rowsOf, splitList } from './tables';

/** Stored data of an outpost. */
export interface OutpostInfo {
  adventureId: number;
  adventureLevel: number;
  /** Hero IDs by slot. */
  sendTaskHero: Record<string, number>;
  lastTakeRewardTime: number;
}

/** An outpost with its row and its stored data. */
export class House implements OutpostInfo {
  readonly adventureId: number;
  readonly nameUrl: string;
  readonly iconUrl: string;
  adventureLevel = 0;
  sendTaskHero: Record<string, number> = {};
  lastTakeRewardTime = -1;

  constructor(readonly basicCfg: OutpostRow) {
    this.adventureId = basicCfg.id;
    this.nameUrl = `ui://Adventure/venture_name_${basicCfg.id}`;
    // Unused so far: for screens with small icons. The image doesn't exist yet.
    this.iconUrl = `ui://Adventure/venture_icon_${basicCfg.id}`;
  }
  update({ sendTaskHero, adventureLevel, lastTakeRewardTime }: OutpostInfo): this {
    this.sendTaskHero = sendTaskHero;
    this.adventureLevel = adventureLevel;
    this.lastTakeRewardTime = lastTakeRewardTime;
    return this;
  }
}

/**
 * Locations on the map. The keys are the initials of their Chinese names, some of which differ from those in the game.
 * The first four are outposts, which produce resources.
 */
export const VentureType = {
  /** 藏宝海湾, treasure bay. */
  CBHW: 1,
  /** 暗潮秘境, dark tide. */
  ACMJ: 2,
  /** 低语森林, whispering forest. */
  DYSL: 3,
  /** 伐木场, sawmill. */
  FMC: 4,
  /** Smithy, where research is done. */
  DLXG: 5,
  /** Mine. */
  SMDX: 6,
  /** 佣兵营地, mercenary camp. */
  YBYD: 7,
  /** Campaign. */
  ZZ: 8,
} as const;
/** Requirements for the next level of an outpost, written as "kind:value". */
export const OutpostRequirement = { campaignLevel: 1, playerLevel: 2, sawmill: 3 } as const;
/** Operations on a hero in a slot of an outpost. */
export const DispatchOperation = { recall: 0, send: 1 } as const;

/**
 * Target of campaign bonuses for all outposts. Other targets are outpost IDs. It is also the ID of the sawmill, which
 * therefore has no separate bonus.
 */
export const ALL_OUTPOSTS = 4;
/**
 * Returns the sum of the bonuses that the levels up to `mainLevel` give to an outpost, or to `ALL_OUTPOSTS`. In the
 * table, they are "target:value#…".
 */
export function getOutpostBonus(outpost: number, mainLevel: number): number {
  let sum = 0;
  for (const { id, adventureAdd } of rowsOf('chapterSetting')) {
    if (id > mainLevel) continue;
    for (const entry of splitList(adventureAdd)) {
      const [target, value] = entry.split(':').map(Number);
      if (target === outpost) sum += value;
    }
  }
  return sum;
}

const enabledRows = cacheByTables(() =>
  rowsOf('adventureTimesLimitSetting').filter((row) => row.isOpen === 1),
);
const levelRows = groupBy(
  'buildingLevelSetting',
  (row) => row.type,
  (a, b) => a.level - b.level,
);

/** Access to the tables of outposts. */
export class AdventureData {
  static readonly instance = new AdventureData();
  private readonly _houses = new Map<number, House>();

  get adventureCfgs() {
    return enabledRows();
  }
  getAdventureCfg(id: number) {
    return enabledRows().find((row) => row.id === Number(id));
  }
  getVentureLvCfg(type: number, level: number) {
    return levelRows(type)?.find((row) => row.level === level);
  }
  getVentureMaxLevel(type: number): number | undefined {
    return levelRows(type)?.at(-1)?.level;
  }
  get adventurePowerAddCfg() {
    return rowsOf('adventureAddSetting');
  }
  getAdventurePowerAdd(power: number): number {
    return rowsOf('adventureAddSetting').findLast((row) => row.heroPower <= power)?.addPercent ?? 0;
  }

  /** Returns the outpost with this data. Each outpost has a single object, which is updated. */
  buildVenture(info: OutpostInfo): House | null {
    let house = this._houses.get(info.adventureId);
    if (!house) {
      const row = this.getAdventureCfg(info.adventureId);
      if (!row) return null;
      house = new House(row);
      this._houses.set(info.adventureId, house);
    }
    return house.update(info);
  }
  getVentureHouseInfo(adventureId: number): House | null {
    const lockedOutpost = { adventureId, adventureLevel: 0, sendTaskHero: {}, lastTakeRewardTime: -1 };
    return this._houses.get(adventureId) ?? this.buildVenture(lockedOutpost);
  }

  // All below is unused so far, meant for screens that list all outposts.
  refreshHouse(info: OutpostInfo | null): void {
    if (info) this.getVentureHouseInfo(info.adventureId)?.update(info);
  }
  get allVentureHouse(): House[] {
    return [...this._houses.values()];
  }
}
