import { NoticeInfoUtil } from '../protocol/records/noticeInfo';
import { qualityNames } from './qualities';
import { byId, cacheByTables, indexBy, rowsOf, settingsOf, splitList, splitNumbers } from './tables';

const equipByQuality = indexBy('equipSetting', (row) => `${row.type}_${row.quality}`);

export interface EquipUpgradeCost {
  type: number;
  level: number;
  isMax: boolean;
  /** Cost of the next level, "type:id:count#…". */
  cost: string;
}
/** Upgrade costs by slot and level. One table has the materials of a slot, and the other their counts for each level. */
const upgradeCosts = cacheByTables(() => {
  const rowsByKey = new Map<string, EquipUpgradeCost>();
  for (const { type, cost1, cost2 } of rowsOf('equipBasicSetting')) {
    for (const row of rowsOf('equipLvUpSetting')) {
      const isMax = row.cost1 < 0 && row.cost2 < 0;
      const cost = isMax ? '' : `${cost1}:${row.cost1}#${cost2}:${row.cost2}`;
      rowsByKey.set(`${type}_${row.level}`, { type, level: row.level, isMax, cost });
    }
  }
  return rowsByKey;
});

export const EquipData = {
  getEquipCfg: (type: number, quality: number) => equipByQuality(`${type}_${quality}`),
  getQualityName: (quality: number): string | undefined => qualityNames[quality],
  /** Returns the settings of an equipment slot, such as the materials that strengthen it. */
  getBasicCfg: indexBy('equipBasicSetting', (row) => row.type),
  getStrengthenCfg: (type: number, level: number) => upgradeCosts().get(`${type}_${level}`),
};

export const EQUIP_SLOTS = [1, 2, 3, 4, 5, 6] as const;
/** Values of `wearState`. */
export const IN_INVENTORY = 0;
export const EQUIPPED = 1;

const gemByKind = indexBy('gemBasicSetting', (row) => `${row.type}_${row.quality}`);
const entryById = byId('entrySetting');
const effectCache = cacheByTables(() => new Map<string, { id: number; desc: string }[]>());

/** Maximum number of gems in an item. */
export const EQUIP_GEM_LIMIT = 5;
/** Highest quality of gems that can still be merged. */
export const MAX_MERGE_QUALITY = 6;
export const GemOperation = { remove: 1, insert: 2, lock: 3, unlock: 4, replace: 5 } as const;

/** Access to the tables of gems and their effects. */
export const GemData = {
  get gemBasicCfgs() {
    return rowsOf('gemBasicSetting');
  },
  /** Returns the definition of one gem by its ID. */
  getBasicCfgs: byId('gemBasicSetting'),
  /** Returns the definition of one gem by its type and quality. */
  gemCfgMap2: (type: number, quality: number) => gemByKind(`${type}_${quality}`),
  /** Returns the definition of an effect. Its table calls effects "entries". */
  getGemEffectCfg: entryById,
  get defaultCfg() {
    return settingsOf('gemDefaultSetting');
  },
  /** Returns the text of an effect with the values for a quality. */
  describeEffect(id: number, quality: number): string {
    const row = entryById(id);
    if (!row) return '';
    // "1|2#3|4" are two values for each of two qualities.
    const values = row.descValue.split('#')[quality - 1];
    return NoticeInfoUtil.formatString(row.desc, splitList(values, '|'));
  },
  /** Returns all effects that gems of a type and quality can have. */
  getGemTotalEffect(type: number, quality: number): { id: number; desc: string }[] {
    const key = `${type}_${quality}`;
    let effects = effectCache().get(key);
    if (!effects) {
      const groups = splitNumbers(gemByKind(key)?.defaultEntryGroup);
      effects = groups.flatMap((group) =>
        rowsOf('entrySetting')
          .filter((row) => row.group === group)
          .map(({ id }) => ({ id, desc: GemData.describeEffect(id, quality) })),
      );
      effectCache().set(key, effects);
    }
    return effects;
  },

  // All below is unused so far, meant for a list of all effects that gems can have.
  get gemEffectCfgs() {
    return rowsOf('entrySetting');
  },
};
