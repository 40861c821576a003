import { NoticeInfoUtil } from '../protocol/records/noticeInfo';
import { qualityNames } from './qualities';
import { byId, indexBy, once, rowsOf, settingsOf, splitList, splitNumbers } from './tables';

const equip = indexBy('equipSetting', (row) => `${row.type}_${row.quality}`);
const slot = indexBy('equipBasicSetting', (row) => row.type);

export interface StrengthenCfg {
  type: number;
  level: number;
  isMax: boolean;
  /** Reward text of the cost to the next level. */
  cost: string;
}
const strengthen = once(() => {
  const map = new Map<string, StrengthenCfg>();
  for (const { type, cost1, cost2 } of rowsOf('equipBasicSetting')) {
    for (const row of rowsOf('equipLvUpSetting')) {
      const isMax = row.cost1 < 0 && row.cost2 < 0;
      const cost = isMax ? '' : `${cost1}:${row.cost1}#${cost2}:${row.cost2}`;
      map.set(`${type}_${row.level}`, { type, level: row.level, isMax, cost });
    }
  }
  return map;
});

export const EquipData = {
  getEquipCfg: (type: number, quality: number) => equip(`${type}_${quality}`),
  getQualityName: (quality: number): string | undefined => qualityNames[quality],
  getBasicCfg: slot,
  getStrengthenCfg: (type: number, level: number) => strengthen().get(`${type}_${level}`),
};

/** Where a piece of equipment is. */
export const EQUIP_IN_BAG = 0;
export const EQUIP_WORN = 1;

const gem = byId('gemBasicSetting');
const gemByKind = indexBy('gemBasicSetting', (row) => `${row.type}_${row.quality}`);
const entry = byId('entrySetting');
const effects = once(() => new Map<string, { id: number; desc: string }[]>());

/** Gems in a piece. */
export const EQUIP_GEM_LIMIT = 5;
/** The best quality of which gems can still be merged to a better one. */
export const MAX_MERGE_QUALITY = 6;
export const GemUse = { takeOut: 1, putIn: 2, lock: 3, unlock: 4, replace: 5 } as const;

export const GemData = {
  get gemBasicCfgs() {
    return rowsOf('gemBasicSetting');
  },
  getBasicCfgs: gem,
  gemCfgMap2: (type: number, quality: number) => gemByKind(`${type}_${quality}`),
  getGemEffectCfg: entry,
  get defaultCfg() {
    return settingsOf('gemDefaultSetting');
  },
  /** Text of an effect as a gem of this quality has it. */
  describeEntry(id: number, quality: number): string {
    const row = entry(id);
    if (!row) return '';
    return NoticeInfoUtil.formatString(row.desc, splitList(row.descValue.split('#')[quality - 1], '|'));
  },
  getGemTotalEffect(type: number, quality: number): { id: number; desc: string }[] {
    const key = `${type}_${quality}`;
    let lines = effects().get(key);
    if (!lines) {
      const groups = splitNumbers(gemByKind(key)?.defaultEntryGroup);
      lines = groups.flatMap((group) =>
        rowsOf('entrySetting')
          .filter((row) => row.group === group)
          .map(({ id }) => ({ id, desc: GemData.describeEntry(id, quality) })),
      );
      effects().set(key, lines);
    }
    return lines;
  },

  // Unused so far: for a list of all effects that gems can have.
  get gemEffectCfgs() {
    return rowsOf('entrySetting');
  },
};
