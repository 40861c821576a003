import { getYadeCfgByCountAndQuality } from './heroData';
import { type Prop, PropNumberType } from './props';
import type { AttributeRow } from './rows';
import { byId, cacheByTables, indexBy, rowsOf, splitList, splitNumbers } from './tables';

/** Damage modifiers of a career against others, in basis points by the opponent's career. */
interface CareerModifiers {
  job: number;
  damageAdd: Record<number, number>;
  damageReduce: Record<number, number>;
}

const damageModifiers = cacheByTables(
  () =>
    new Map<number, CareerModifiers>(
      rowsOf('unitRepressionSetting').map((row) => [
        Number(row.id),
        {
          job: Number(row.id),
          damageAdd: Object.fromEntries(splitNumbers(row.attackJob).map((job) => [job, row.damageAdd])),
          damageReduce: Object.fromEntries(splitNumbers(row.type).map((job) => [job, row.damageReduce])),
        },
      ]),
    ),
);

export const RoleData = {
  getRoleCfg: byId('unitBasicSetting'),
  getYadeCfgByCountAndQuality,
  getRepressionInfo: (job: number): CareerModifiers | undefined => damageModifiers().get(Number(job)),

  // All below is unused so far, meant for screens that show the raw rows of a role.
  getUnitRepressionCfg: byId('unitRepressionSetting'),
  getSkillInfoById: byId('skillBase'),
};

/** Attribute rows by position: the row with ID n is the n-th. */
export const MainRoleData = {
  getPropData: (id: number): AttributeRow | undefined => rowsOf('attributeSetting')[id - 1],

  // All below is unused so far, meant for a list of all attributes.
  get propDataList() {
    return rowsOf('attributeSetting');
  },
};

const attribute = byId('attributeSetting');
const attributeIds = cacheByTables(() =>
  rowsOf('attributeSetting')
    .map((row) => Number(row.id))
    .sort((a, b) => a - b),
);
const attributeNames = cacheByTables(() => [
  ...new Set(rowsOf('attributeSetting').map((row) => row.dataName)),
]);

/** Access to the table of attributes, and formats for their values. */
export const AttrData = {
  getAttrCfgById: attribute,
  getAttrName: (id: number): string => attribute(id)?.name ?? '',
  getAttrIds: attributeIds,
  getAttrCfgByName: indexBy('attributeSetting', (row) => row.dataName),
  get attrNames() {
    return attributeNames();
  },
  transformProps: (text: string): Prop[] =>
    splitList(text).map((item) => {
      const [propType, propValue] = item.split(':').map(Number);
      return { propType, propValue, targetType: 0 };
    }),
  /** Formats attributes with markup, as in "攻击+12 生命+5%". */
  getAttrTxt: (text: string, color?: string): string =>
    splitList(text)
      .map((item) => {
        const [id, value] = item.split(':').map(Number);
        const row = attribute(id);
        const isPercentage = row?.numberType === PropNumberType.PER_MILLION;
        const valueText = isPercentage ? `+${value / 100}%` : `+${value}`;
        const coloredText = color ? `[color=${color}]${valueText}[/color]` : valueText;
        return (row?.name ?? '') + coloredText;
      })
      .join(' '),
};
