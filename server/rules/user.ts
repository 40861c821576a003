// Data, settings and public profile of the player.

import { GemData } from '../../src/data/equipData';
import { FeatureId } from '../../src/data/features';
import { HeroData } from '../../src/data/heroData';
import { findNameError, NAME_TAKEN_OR_FORBIDDEN } from '../../src/data/nameValidation';
import { Attr } from '../../src/data/props';
import {
  Equipment,
  EquipmentSlots,
  Fashions,
  Gems,
  PlayerValues,
  ProfileFrames,
  ProfilePictures,
  RedeemedCodes,
  Settings,
} from '../../src/data/storedValues';
import { campLevel } from '../../src/data/strength';
import { settingsOf } from '../../src/data/tables';
import { UserGenericData } from '../../src/protocol/records/userGenericData';
import { InfoKey } from '../../src/protocol/records/userInfoData';
import type { RequestContext, ServerContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { isBannedFromChat } from './chat';
import { grant, pay } from './common/materials';
import { requireFeatureUnlocked } from './common/modules';
import {
  DEFAULT_PROFILE_FRAME_ID,
  DEFAULT_PROFILE_IMAGE_ID,
  getProfileExtras,
  getPublicInfo,
  PROFILE_FRAME_PREFIX,
  PROFILE_IMAGE_PREFIX,
} from './common/publicProfiles';
import { createHeroStrengthGetter, heroOf, teamOf } from './common/strength';
import { getGiftCodeReward } from './giftCodes';

/** Result code for which the client says that the code was already used. */
const CODE_USED = -10010001;

/** Size limit of all stored settings of a player. */
const MAX_SETTINGS_BYTES = 1 << 16;

/** Returns all stored values in the format of the message. */
function getStoredValues(player: Player): UserGenericData {
  const data = new UserGenericData();
  data.initData(player.serializeValues());
  return data;
}

function requireDeveloper(server: ServerContext): void {
  if (!server.settings.isDeveloperMode) throwRequestError('requires DEVELOPER=1');
}

/** Rejects a profile picture or frame that the player doesn't own. */
function requireOwnedImage(
  { player, now }: RequestContext,
  images: typeof ProfilePictures,
  id: number,
): void {
  const isOwned = player.entries(images).some(([, { mId, expiredTime }]) => mId === id && expiredTime > now);
  if (!isOwned) throwRequestError(`no image ${id}`);
}

function getHeroInfos(player: Player) {
  const strengthOf = createHeroStrengthGetter(player);
  const heroIds = teamOf(player).heroIdList.filter((id) => heroOf(player, id) && HeroData.getHeroCfg(id));
  return heroIds.map((heroId) => {
    const hero = heroOf(player, heroId)!;
    const career = HeroData.getHeroCfg(heroId)!.heroType;
    const { hp, atk, power } = strengthOf(heroId);
    return {
      heroId,
      piece: hero.heroPiece,
      heroStar: hero.heroStar,
      campLevel: campLevel(player, career),
      force: power,
      propValue: [
        { propId: Attr.atk, propValue: atk },
        { propId: Attr.hp, propValue: hp },
      ],
    };
  });
}
function getEquipInfos(player: Player) {
  return player.entries(EquipmentSlots).flatMap(([equipType, { equipmentId, equipmentLevel }]) => {
    const item = player.get(Equipment.byId(equipmentId));
    if (!item) return [];
    const gemList = player
      .entries(Gems)
      .filter(([, { mId, wearFlag }]) => wearFlag && GemData.getBasicCfgs(mId)?.type === equipType)
      .map(([, { mId, entryId }]) => ({ gemId: mId, entryId }));
    return { equipType, equipId: item.mId, equipLevel: equipmentLevel, gemList };
  });
}

export const userHandlers = {
  GenGetUserInfo({ player, server }) {
    const userInfo = getPublicInfo(player);
    if (isBannedFromChat(server, player.uid)) userInfo.setAuthInfo('{"userChatForbidden":1}');
    return { userInfo };
  },
  GenGetUserGenData: ({ player }) => ({ userGenData: getStoredValues(player) }),

  GenUpdateUserInviteUserId({ player, server }, { inviteUserUID }) {
    // The player has opened the same invitation again.
    if (player.state.inviter === inviteUserUID) return;
    if (player.state.inviter) throwRequestError('already invited by another player');
    const inviter = server.player(inviteUserUID);
    if (!inviter || inviter === player) throwRequestError(`${inviteUserUID} can't invite this player`);
    player.state.inviter = inviter.uid;
    inviter.set(PlayerValues.invitedCount, inviter.get(PlayerValues.invitedCount) + 1);
  },
  /** Does nothing, because `TakeDailyShareReward` grants the reward. */
  GenUserShareSucc() {},
  TakeDailyShareReward(context) {
    const { player } = context;
    requireFeatureUnlocked(player, FeatureId.DailyShare);
    if (player.get(PlayerValues.shareCount) > 0) throwRequestError('shared today');
    player.set(PlayerValues.shareCount, 1);
    return { reward: grant(context, settingsOf('initializeSetting').shareReward) };
  },
  /** Redeems a gift code. Each player can use each code once. */
  GenUserUseExchangeCode(context, { code }) {
    const { player } = context;
    const name = code.trim().toUpperCase();
    const reward = getGiftCodeReward(context, name);
    if (player.ids(RedeemedCodes).some((id) => player.get(RedeemedCodes.byId(id)) === name))
      throwRequestError('code was used', CODE_USED);
    player.set(RedeemedCodes.byId(player.getUnusedId(RedeemedCodes)), name);
    return { bonus: grant(context, reward) };
  },
  /** Does nothing, because `beforeRequest` has already run the daily reset. */
  GenClientDayChange() {},

  GenCopyUserGenData({ server }, { srcUserId, destUserId }) {
    requireDeveloper(server);
    const source = server.player(srcUserId);
    const target = server.player(destUserId);
    if (!source || !target) throwRequestError('no such player');
    target.copyValues(source);
  },

  /** Saves a client setting. Its value is stored as a JSON string. */
  GenUserChangeSettingItem({ player }, { settingKey, item }) {
    const otherKeys = player.ids(Settings).filter((id) => id !== settingKey);
    const settings = [item, ...otherKeys.map((id) => player.get(Settings.byId(id)))];
    const size = Buffer.byteLength(JSON.stringify(settings));
    if (size > MAX_SETTINGS_BYTES) throwRequestError(`settings of ${size} bytes`);
    player.set(Settings.byId(settingKey), item);
  },

  GuideFinish({ player }, { guideId }) {
    if (guideId > player.get(PlayerValues.guideStep)) player.set(PlayerValues.guideStep, guideId);
  },

  SetNickname(context, { nickname }) {
    const { player, server } = context;
    if (nickname === player.nickname) return;
    if (findNameError(nickname)) throwRequestError('name not allowed', NAME_TAKEN_OR_FORBIDDEN);
    const owner = server.store.findByName(nickname);
    if (owner && owner.uid !== player.uid) throwRequestError('name taken', NAME_TAKEN_OR_FORBIDDEN);
    const renameCount = player.get(PlayerValues.renameCount);
    // The first change is free.
    if (renameCount > 0) pay(context, settingsOf('initializeSetting').renameCost);
    player.nickname = nickname;
    player.set(PlayerValues.renameCount, renameCount + 1);
    player.pushPublicField(InfoKey.NAME, nickname);
  },
  SetHeadPortrait(context, { headPortrait }) {
    const { player } = context;
    if (headPortrait !== DEFAULT_PROFILE_IMAGE_ID) requireOwnedImage(context, ProfilePictures, headPortrait);
    player.state.headPortrait = PROFILE_IMAGE_PREFIX + headPortrait;
    player.pushPublicField(InfoKey.PROFILE_PICTURE, player.state.headPortrait);
  },
  SetHeadPortraitFrame(context, { headPortraitFrame }) {
    const { player } = context;
    if (headPortraitFrame !== DEFAULT_PROFILE_FRAME_ID)
      requireOwnedImage(context, ProfileFrames, headPortraitFrame);
    player.state.headPortraitFrame = PROFILE_FRAME_PREFIX + headPortraitFrame;
    player.pushPublicField(InfoKey.PROFILE_FRAME, player.state.headPortraitFrame);
  },
  SetFashion({ player }, { fashionId }) {
    if (fashionId !== 0 && !player.has(Fashions.byId(fashionId)))
      throwRequestError(`no costume ${fashionId}`);
    player.state.costumeId = fashionId;
    player.pushPublicField(InfoKey.PROFILE_EXTRAS, getProfileExtras(player));
  },

  RelationGetUserInfo({ server }, { uid }) {
    const other = server.player(uid) ?? throwRequestError(`no player ${uid}`);
    return {
      userDetailInfo: {
        userInfo: getPublicInfo(other),
        heroInfoList: getHeroInfos(other),
        equipInfoList: getEquipInfos(other),
      },
    };
  },
} satisfies RequestHandlers;
