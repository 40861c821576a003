import { registerClassPath } from '../codec/classPaths';
import { ArenaBattleLog } from './arenaBattleLog';
import { ChatInfoItem } from './chatInfoItem';
import { GenUserRankData } from './genUserRankData';
import { GZipInfoData } from './gzipInfoData';
import { UserGenericData } from './userGenericData';
import { UserInfoData } from './userInfoData';

/** Record classes of generic services, under the paths that the schema uses. */
export const genlib = {
  services: { arena: { ArenaBattleLog }, chat: { ChatInfoItem }, rank: { GenUserRankData } },
};

/** Registers the record classes to which the message schema refers. */
export function registerRecords(): void {
  registerClassPath('app.projectCore.info.UserInfoData', UserInfoData);
  registerClassPath('app.projectCore.info.GZipInfoData', GZipInfoData);
  registerClassPath('app.projectCore.info.UserGenericData.instance', UserGenericData.instance);
  registerClassPath('genlib.services.rank.GenUserRankData', GenUserRankData);
  registerClassPath('genlib.services.chat.ChatInfoItem', ChatInfoItem);
  registerClassPath('genlib.services.arena.ArenaBattleLog', ArenaBattleLog);
}
