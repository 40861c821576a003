// Initial items, team and mail of new players.

import { TeamMaxHeroNum } from '../../../src/data/careers';
import { EQUIPPED, EquipData } from '../../../src/data/equipData';
import { concatRewards, diamonds, gold, Item, item } from '../../../src/data/items';
import { Equipment, EquipmentSlots, PlayerValues, Stamina, Teams } from '../../../src/data/storedValues';
import { rowsOf, settingsOf, splitNumbers } from '../../../src/data/tables';
import type { TransactionContext } from '../../net/requestContext';
import { sendMail } from './mail';
import { grant } from './materials';

const WELCOME_TEXT =
  '亲爱的城主，森林里的伙伴们等你很久了！这是大家凑出来的见面礼，请收下。\n\n——大屋管家 团子';
const WELCOME_GIFT = concatRewards(diamonds(100), item(Item.recruitTicket, 2), gold(2000));

export function setUpNewPlayer(context: TransactionContext): void {
  const { player, now } = context;
  const row = settingsOf('initializeSetting');
  player.set(Stamina.recoverTime, now);
  grant(context, row.initialItems);
  const team = splitNumbers(row.initialTeam);
  player.set(Teams.byId(0), {
    ...player.get(Teams.byId(0)),
    heroIdList: Array.from({ length: TeamMaxHeroNum }, (_, slot) => team[slot] ?? 0),
  });
  player.set(PlayerValues.selectedTeam, 0);
  for (const { type, initEquip } of rowsOf('equipBasicSetting')) {
    // `!(…)` is also true for NaN.
    if (!(initEquip > 0) || !EquipData.getStrengthenCfg(type, 1)) continue;
    const gId = player.getUnusedId(Equipment);
    player.set(Equipment.byId(gId), { mId: initEquip, wearState: EQUIPPED });
    player.set(EquipmentSlots.byId(type), { equipmentId: gId, equipmentType: type, equipmentLevel: 1 });
  }
  sendMail(player, now, { title: '欢迎来到爪印王国', text: WELCOME_TEXT, reward: WELCOME_GIFT });
}
