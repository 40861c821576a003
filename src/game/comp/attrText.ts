import { extPropNumMap, PropIcon, PropNumberType } from '../../data/props';
import { AttrData } from '../../data/roleData';
import { itemUrl } from '../utils/itemUrl';

export interface AttrText {
  name: string;
  value: string;
}

/** A property as screens write it: shares in percent, the rest as it is. */
export function formatAttribute(propType: number, value: number, decimals = 2): AttrText {
  const row = propType < 0 ? undefined : AttrData.getAttrCfgById(propType);
  const name = propType < 0 ? (extPropNumMap[propType] ?? '') : (row?.name ?? '');
  const plain = propType < 0 || row?.numberType === PropNumberType.NORMAL;
  return { name, value: plain ? String(value) : `${(value / 100).toFixed(decimals)}%` };
}

/** The same, but with one decimal at most. */
export function formatAttributeShort(propType: number, value: number): AttrText {
  const text = formatAttribute(propType, value, 1);
  return { ...text, value: text.value.replace('.0%', '%') };
}

export const attrIcon = (propType: string | number): string =>
  itemUrl(`Common/${PropIcon[Number(propType)] ?? 'ATK'}`);
