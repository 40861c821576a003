// What a new player begins with.

import { TeamMaxHeroNum } from '../../../src/data/careers';
import { Equips, Global, Slots, Stamina, Teams } from '../../../src/data/cells';
import { EquipData, WORN } from '../../../src/data/equipData';
import { all, diamonds, gold, Item, item } from '../../../src/data/items';
import { numbersOf, rowsOf, settingsOf } from '../../../src/data/tables';
import type { Deal } from '../../net/turn';
import { sendMail } from './mail';
import { give } from './materials';

const WELCOME = '亲爱的城主，森林里的伙伴们等你很久了！这是大家凑出来的见面礼，请收下。\n\n——大屋管家 团子';
const WELCOME_GIFT = all(diamonds(100), item(Item.recruitTicket, 2), gold(2000));

export function beginGame(turn: Deal): void {
  const { player, now } = turn;
  const row = settingsOf('initializeSetting');
  player.set(Stamina.recoverTime, now);
  give(turn, row.initItems);
  const team = numbersOf(row.initTeam);
  player.set(Teams.at(0), {
    ...player.get(Teams.at(0)),
    heroIdList: Array.from({ length: TeamMaxHeroNum }, (_, slot) => team[slot] ?? 0),
  });
  player.set(Global.team, 0);
  for (const { type, initEquip } of rowsOf('equipBasicSetting')) {
    if (!(initEquip > 0) || !EquipData.getStrengthenCfg(type, 1)) continue;
    const gId = player.freeId(Equips);
    player.set(Equips.at(gId), { mId: initEquip, wearState: WORN });
    player.set(Slots.at(type), { equipmentId: gId, equipmentType: type, equipmentLevel: 1 });
  }
  sendMail(player, now, '欢迎来到爪印王国', WELCOME, WELCOME_GIFT);
}
