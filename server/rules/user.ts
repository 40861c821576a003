// The player's record and data, settings and profile.

import { UserGenericData } from '../../src/projectCore/info/userGenericData';
import { UserInfoData } from '../../src/projectCore/info/userInfoData';
import { checkCount, type Rules, refuse } from '../net/rules';
import type { World } from '../net/turn';
import { InfoKey, type Player } from '../player/player';
import { isAllowedName } from '../web/routes';

export const DataType = {
  GLOBAL: 0,
  SETTING: 11,
  CODE: 12,
} as const;
export const GlobalId = {
  INVITED: 1,
  TEAM: 3,
  EXPERIENCE: 4,
  HERO_KINDS: 8,
  HANDBOOK_TIER: 9,
  SHARES: 10,
  RENAMES: 13,
  GUIDE: 16,
} as const;

const HEAD = 'customPhoto://';
const FRAME = 'customPhotoFrame://';
const NAME_REFUSED = -20002;
const MOST_SETTING = 20_000;

export function gameExtOf({ profile }: Player): string {
  return JSON.stringify({ fashionId: profile.fashionId ?? 0 });
}

/** What players see of each other. */
export function publicInfo(player: Player): UserInfoData {
  const { profile } = player;
  const info = new UserInfoData();
  info.userUID = player.uid;
  info.nickName = player.nickname;
  info.headPortrait = profile.headPortrait ?? `${HEAD}101`;
  info.headPortraitFrame = profile.headPortraitFrame ?? `${FRAME}201`;
  info.level = profile.level ?? 1;
  info.battleNumber = profile.power ?? 0;
  info.gameExt = gameExtOf(player);
  info.registTime = player.created;
  info.subZoneId = player.zone;
  info.platformId = player.account;
  if (profile.muted) info.setAuthInfo(JSON.stringify({ userChatForbidden: 1 }));
  return info;
}

/** All cells, as the message carries them. */
export function genericData(player: Player): UserGenericData {
  const data = new UserGenericData();
  data.initData(player.allCells());
  return data;
}

function requireDeveloper(world: World): void {
  if (!world.settings.developer) refuse('only with the developer setting');
}

export const userRules: Rules = {
  GenGetUserInfo: ({ player }) => ({ userInfo: publicInfo(player) }),
  GenGetUserGenData: ({ player }) => ({ userGenData: genericData(player) }),

  GenUpdateUserInviteUserId({ player, world }, { inviteUserUID }) {
    const inviter = world.player(checkCount(inviteUserUID, Number.MAX_SAFE_INTEGER));
    if (!inviter || inviter === player || player.profile.inviter) refuse('no new invitation');
    player.profile.inviter = inviter.uid;
    inviter.set(DataType.GLOBAL, GlobalId.INVITED, inviter.get(DataType.GLOBAL, GlobalId.INVITED, 0) + 1);
  },
  GenUserShareSucc() {},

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
    checkCount(settingKey, 1000, 0);
    if (item.length > MOST_SETTING) refuse(`setting of ${item.length} letters`);
    player.set(DataType.SETTING, settingKey, item);
  },

  GuideFinish({ player }, { guideId }) {
    checkCount(guideId);
    if (guideId > player.get(DataType.GLOBAL, GlobalId.GUIDE, 0))
      player.set(DataType.GLOBAL, GlobalId.GUIDE, guideId);
  },

  SetNickname({ player, world }, { nickname }) {
    if (!isAllowedName(nickname)) refuse('name not allowed', NAME_REFUSED);
    const owner = world.store.findByName(nickname);
    if (owner && owner.uid !== player.uid) refuse('name taken', NAME_REFUSED);
    player.nickname = nickname;
    player.set(DataType.GLOBAL, GlobalId.RENAMES, player.get(DataType.GLOBAL, GlobalId.RENAMES, 0) + 1);
    player.tell(InfoKey.NAME, nickname);
  },
};
