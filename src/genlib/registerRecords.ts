import { GZipInfoData } from '../projectCore/info/gzipInfoData';
import { UserGenericData } from '../projectCore/info/userGenericData';
import { UserInfoData } from '../projectCore/info/userInfoData';
import { registerClassPath } from '../projectCore/net/codec/classPaths';
import { ArenaBattleLog } from './services/arena/arenaBattleLog';
import { ChatInfoItem } from './services/chat/chatInfoItem';
import { GenUserRankData } from './services/rank/genUserRankData';

/** The classes behind the paths of the message schema. */
export function registerRecords(): void {
  registerClassPath('app.projectCore.info.UserInfoData', UserInfoData);
  registerClassPath('app.projectCore.info.GZipInfoData', GZipInfoData);
  registerClassPath('app.projectCore.info.UserGenericData.instance', UserGenericData.instance);
  registerClassPath('genlib.services.rank.GenUserRankData', GenUserRankData);
  registerClassPath('genlib.services.chat.ChatInfoItem', ChatInfoItem);
  registerClassPath('genlib.services.arena.ArenaBattleLog', ArenaBattleLog);
}
