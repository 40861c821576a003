import { extPropNumMap, PropIcon, PropNumberType } from '../../data/props';
import { AttrData } from '../../data/roleData';
import { itemUrl } from '../utils/itemUrl';

export interface AttrText {
  name: string;
  value: string;
}

/** Formats a property for display: either as a number or in percent. */
export function formatAttribute(propType: number, value: number, decimals = 2): AttrText {
  const row = propType < 0 ? undefined : AttrData.getAttrCfgById(propType);
  const name = propType < 0 ? (extPropNumMap[propType] ?? '') : (row?.name ?? '');
  const isNumber = propType < 0 || row?.numberType === PropNumberType.NORMAL;
  return { name, value: isNumber ? String(value) : `${(value / 100).toFixed(decimals)}%` };
}

/** Like `formatAttribute`, but with at most one decimal place. */
export function formatAttributeShort(propType: number, value: number): AttrText {
  const text = formatAttribute(propType, value, /* decimals */ 1);
  return { ...text, value: text.value.replace('.0%', '%') };
}

export const attrIcon = (propType: string | number): string =>
  itemUrl(`Common/${PropIcon[Number(propType)] ?? 'ATK'}`);
