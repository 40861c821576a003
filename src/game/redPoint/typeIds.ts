// The places that can carry a badge. The tables name them, so the names are fixed.

import { RedPointManager } from '../../framework/services/redPointManager';
import type { RedPointNode, RedView } from '../../projectCore/ui/redPointNode';

const NAMES = [
  'LOBBY_BTN_HERO',
  'HERO_CAN_STAR_UP',
  'LOBBY_BTN_CASTLE',
  'CASTLE_CAN_LEVEL_UP_ITEM',
  'LOBBY_BTN_LOTTERY',
  'LOTTERY_ROLE',
  'LOTTERY_ITEM',
  'LOTTERY_TREASURE',
  'LOTTERY_TREASURE_ITEM',
  'MINECAVE_BTN',
  'MINECAVE_BTN_ITEM',
  'FURNACE_BTN',
  'FURNACE_ECO',
  'FURNACE_BATTLE',
  'VENTURE',
  'VENTURE_HOUSE',
  'SHOP',
  'MONTH_CARD',
  'FREE_GOODS',
  'TASK',
  'DAILY_TASK',
  'ACHIVE_TASK',
  'WEEKLY_TARGET',
  'MAIL_BTN',
  'FIRST_PAY',
  'SOLDIER_STORE',
  'SIGN_IN',
  'TODAY_SIGN_IN',
  'ACTIVITY_BTN',
  'GIFT_DAILY',
  'GIFT_WEEKLY',
  'GIFT_MONTHLY',
  'GIFT_RECHARGE',
  'PERMITS_BTN',
  'PERMITS_PHYSICAL',
  'LOBBY_BTN_MEDAL',
  'HERO_CULTIVATE',
  'HERO_TACTICS',
  'HANDBOOK',
  'CHALLENGEABYSS',
  'ROLE',
  'ROLE_EQUIP',
  'EQUIP_SMITHING',
  'BATTLE_ROGUE_SKILL',
  'ROLE_GEM',
  'GEM_INLAY',
  'GEM_MERGE',
  'FRIEND',
  'FRIENDAPPLY',
  'FRIENDPHYSICAL',
  'LOBBY_BTN_BARTENDER',
  'CASTLE_SKILL_CAN_LEVEL_UP_ITEM',
  'LOBBY_MONTHCARD',
  'CHAPTER_REWARD',
  'CHAT',
] as const;

export type RedPointType = (typeof NAMES)[number];
export const RedPointTypeIds = Object.fromEntries(NAMES.map((name, id) => [name, id])) as Record<
  RedPointType,
  number
>;

/** The view is seen while the node of this type, or of one of its items, is red. */
export function bindRed(view: RedView | null | undefined, type: string, subId?: number): void {
  if (!view) return;
  view.visible = false;
  RedPointManager.instance.unbindViewNode(view);
  const id = RedPointTypeIds[type as RedPointType];
  if (id === undefined) return;
  const manager = RedPointManager.instance;
  const node = subId === undefined ? manager.getRedNode(id) : manager.getSubRedNode(id, subId);
  (node as RedPointNode | null)?.addRedViewItem(view);
}
