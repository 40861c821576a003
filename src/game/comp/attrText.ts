import { extPropNumMap, PropIcon, PropNumberType } from '../../data/props';
import { AttrData } from '../../data/roleData';
import { itemUrl } from '../utils/itemUrl';

export interface AttrText {
  name: string;
  value: string;
}

/** Formats a property for display: either as a number or in percent. */
export function formatAttribute(propType: number, value: number, decimals = 2): AttrText {
  // Negative types aren't in the table, and always have plain numbers.
  if (propType < 0) return { name: extPropNumMap[propType] ?? '', value: String(value) };
  const row = AttrData.getAttrCfgById(propType);
  // Percentages are in basis points (0.01 %).
  const isNumber = row?.numberType === PropNumberType.NORMAL;
  return { name: row?.name ?? '', value: isNumber ? String(value) : `${(value / 100).toFixed(decimals)}%` };
}

/** Like `formatAttribute`, but with at most one decimal place. */
export function formatAttributeShort(propType: number, value: number): AttrText {
  const text = formatAttribute(propType, value, /* decimals */ 1);
  return { ...text, value: text.value.replace('.0%', '%') };
}

export const attrIcon = (propType: string | number): string =>
  itemUrl(`Common/${PropIcon[Number(propType)] ?? 'ATK'}`);
