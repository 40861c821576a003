// Data of players that others can see.

import { UserInfoData } from '../../../src/protocol/records/userInfoData';
import { Clock } from '../../clock';
import type { ServerContext } from '../../net/requestContext';
import type { Player, PlayerState } from '../../player/player';
import type { PlayerRow } from '../../player/store';

export const PROFILE_IMAGE_PREFIX = 'customPhoto://';
export const PROFILE_FRAME_PREFIX = 'customPhotoFrame://';
export const DEFAULT_PROFILE_IMAGE_ID = 101;
export const DEFAULT_PROFILE_FRAME_ID = 201;

type PublicPlayer = Pick<Player, 'uid' | 'account' | 'zone' | 'createdAt' | 'nickname' | 'state'>;

/** Returns the public data that only this game needs, as JSON. */
export function getProfileExtras({ state }: PublicPlayer): string {
  return JSON.stringify({ fashionId: state.costumeId ?? 0 });
}

export function getPublicInfo(player: PublicPlayer): UserInfoData {
  const { state } = player;
  const info = new UserInfoData();
  info.userUID = player.uid;
  info.nickName = player.nickname;
  info.headPortrait = state.headPortrait ?? `${PROFILE_IMAGE_PREFIX}${DEFAULT_PROFILE_IMAGE_ID}`;
  info.headPortraitFrame = state.headPortraitFrame ?? `${PROFILE_FRAME_PREFIX}${DEFAULT_PROFILE_FRAME_ID}`;
  info.level = state.level ?? 1;
  info.battleNumber = state.power ?? 0;
  info.gameExt = getProfileExtras(player);
  info.registTime = Clock.clampToNow(player.createdAt);
  info.subZoneId = player.zone;
  return info;
}

/** Parses the state of a player. Returns an empty one if it is corrupt, so that lists of players still work. */
export function parseState(row: Pick<PlayerRow, 'state'>): PlayerState {
  try {
    return JSON.parse(row.state);
  } catch {
    return {};
  }
}

/** Returns a player's public data as of the last request, or null if the ID is unknown. */
export function findPublicPlayer(
  server: ServerContext,
  uid: number,
): (PublicPlayer & { lastSeenAt: number }) | null {
  const row = server.store.findByUid(uid);
  return row ? { ...row, state: parseState(row) } : null;
}
