// The player's record and data, settings and profile.

import { Kind } from '../../content/world/items';
import { GemData } from '../../src/game/data/equipData';
import { HeroData } from '../../src/game/data/heroData';
import { settingsOf } from '../../src/game/data/tables';
import { UserGenericData } from '../../src/projectCore/info/userGenericData';
import { checkCount, type Rules, refuse } from '../net/rules';
import type { World } from '../net/turn';
import { InfoKey, type Player } from '../player/player';
import { isAllowedName } from '../web/routes';
import { CODES } from './codes';
import { Cell, Global, MATERIAL_CELLS } from './ground/cells';
import { type EquipCell, type GemCell, give, pay, type TimedCell } from './ground/materials';
import { DEFAULT_FRAME, DEFAULT_HEAD, FRAME, gameExtOf, HEAD, publicInfo } from './ground/people';
import { Attr, campLevel, heroOf, heroStrength, teamOf } from './ground/strength';

const NAME_REFUSED = -20002;
const MOST_SETTING = 8000;

/** All cells, as the message carries them. */
function genericData(player: Player): UserGenericData {
  const data = new UserGenericData();
  data.initData(player.allCells());
  return data;
}

function requireDeveloper(world: World): void {
  if (!world.settings.developer) refuse('only with the developer setting');
}

function requirePicture(player: Player, now: number, kind: number, id: number, standard: number): void {
  const cell = MATERIAL_CELLS[kind];
  const owned = player.ids(cell).some((gId) => {
    const { mId, expiredTime } = player.get<TimedCell | null>(cell, gId, null)!;
    return mId === id && expiredTime > now;
  });
  if (id !== standard && !owned) refuse(`no picture ${id}`);
}

function heroInfos(player: Player) {
  return teamOf(player).heroIdList.flatMap((heroId) => {
    const hero = heroOf(player, heroId);
    const career = HeroData.getHeroCfg(heroId)?.heroType;
    if (!hero || !career) return [];
    const { hp, atk, power } = heroStrength(player, heroId);
    return {
      heroId,
      piece: hero.heroPiece,
      heroStar: hero.heroStar,
      campLevel: campLevel(player, career),
      force: power,
      propValue: [
        { propId: Attr.ATK, propValue: atk },
        { propId: Attr.HP, propValue: hp },
      ],
    };
  });
}
function equipInfos(player: Player) {
  const gems = player
    .ids(MATERIAL_CELLS[Kind.gem])
    .map((id) => player.get<GemCell | null>(MATERIAL_CELLS[Kind.gem], id, null)!);
  return player.ids(Cell.SLOT).flatMap((equipType) => {
    const { equipmentId, equipmentLevel } = player.get(Cell.SLOT, equipType, {
      equipmentId: 0,
      equipmentLevel: 1,
    });
    const piece = player.get<EquipCell | null>(MATERIAL_CELLS[Kind.equip], equipmentId, null);
    if (!piece) return [];
    const gemList = gems
      .filter(({ mId, wearFlag }) => wearFlag && GemData.getBasicCfgs(mId)?.type === equipType)
      .map(({ mId, entryId }) => ({ gemId: mId, entryId }));
    return { equipType, equipId: piece.mId, equipLevel: equipmentLevel, gemList };
  });
}

export const userRules: Rules = {
  GenGetUserInfo: ({ player }) => ({ userInfo: publicInfo(player) }),
  GenGetUserGenData: ({ player }) => ({ userGenData: genericData(player) }),

  GenUpdateUserInviteUserId({ player, world }, { inviteUserUID }) {
    const inviter = world.player(checkCount(inviteUserUID, Number.MAX_SAFE_INTEGER));
    // The address that invites may be opened many times.
    if (inviter && inviter.uid === player.profile.inviter) return;
    if (!inviter || inviter === player || player.profile.inviter) refuse('no new invitation');
    player.profile.inviter = inviter.uid;
    inviter.set(Cell.GLOBAL, Global.INVITED, inviter.get(Cell.GLOBAL, Global.INVITED, 0) + 1);
  },
  GenUserShareSucc() {},
  TakeDailyShareReward(turn) {
    const { player } = turn;
    if (player.get(Cell.GLOBAL, Global.SHARES, 0) > 0) refuse('shared today');
    player.set(Cell.GLOBAL, Global.SHARES, 1);
    return { reward: give(turn, settingsOf('initializeSetting').shareReward) };
  },
  /** Each code once a player, in capitals or not. */
  GenUserUseExchangeCode(turn, { code }) {
    const { player } = turn;
    const name = code.trim().toUpperCase();
    const reward = Object.hasOwn(CODES, name) ? CODES[name] : refuse('no such code');
    if (player.ids(Cell.CODE).some((id) => player.get(Cell.CODE, id, '') === name)) refuse('code was used');
    player.set(Cell.CODE, player.freeId(Cell.CODE), name);
    return { bonus: give(turn, reward) };
  },
  /** The new day has begun before the request. */
  GenClientDayChange() {},

  GenCopyUserGenData({ world }, { srcUserId, destUserId }) {
    requireDeveloper(world);
    const from = world.player(srcUserId);
    const to = world.player(destUserId);
    if (!from || !to) refuse('no such player');
    for (const [type, cells] of Object.entries(from.allCells()))
      for (const [id, text] of Object.entries(cells)) to.set(Number(type), Number(id), JSON.parse(text));
  },

  /** The text is kept as a JSON string, whatever it holds. */
  GenUserChangeSettingItem({ player }, { settingKey, item }) {
    checkCount(settingKey, 127, 0);
    if (item.length > MOST_SETTING) refuse(`setting of ${item.length} letters`);
    player.set(Cell.SETTING, settingKey, item);
  },

  GuideFinish({ player }, { guideId }) {
    checkCount(guideId);
    if (guideId > player.get(Cell.GLOBAL, Global.GUIDE, 0)) player.set(Cell.GLOBAL, Global.GUIDE, guideId);
  },

  SetNickname(turn, { nickname }) {
    const { player, world } = turn;
    if (!isAllowedName(nickname)) refuse('name not allowed', NAME_REFUSED);
    const owner = world.store.findByName(nickname);
    if (owner && owner.uid !== player.uid) refuse('name taken', NAME_REFUSED);
    const renames = player.get(Cell.GLOBAL, Global.RENAMES, 0);
    if (renames > 0) pay(turn, settingsOf('initializeSetting').renameCost);
    player.nickname = nickname;
    player.set(Cell.GLOBAL, Global.RENAMES, renames + 1);
    player.tell(InfoKey.NAME, nickname);
  },
  SetHeadPortrait({ player, now }, { headPortrait }) {
    requirePicture(player, now, Kind.head, headPortrait, DEFAULT_HEAD);
    player.profile.headPortrait = HEAD + headPortrait;
    player.tell(InfoKey.HEAD, player.profile.headPortrait);
  },
  SetHeadPortraitFrame({ player, now }, { headPortraitFrame }) {
    requirePicture(player, now, Kind.headFrame, headPortraitFrame, DEFAULT_FRAME);
    player.profile.headPortraitFrame = FRAME + headPortraitFrame;
    player.tell(InfoKey.FRAME, player.profile.headPortraitFrame);
  },
  SetFashion({ player }, { fashionId }) {
    if (fashionId !== 0 && !player.has(MATERIAL_CELLS[Kind.fashion], fashionId))
      refuse(`no outfit ${fashionId}`);
    player.profile.fashionId = fashionId;
    player.tell(InfoKey.EXT, gameExtOf(player));
  },

  RelationGetUserInfo({ world }, { uid }) {
    const other = world.player(checkCount(uid, Number.MAX_SAFE_INTEGER)) ?? refuse(`no player ${uid}`);
    return {
      userDetailInfo: {
        userInfo: publicInfo(other),
        heroInfoList: heroInfos(other),
        equipInfoList: equipInfos(other),
      },
    };
  },
};
