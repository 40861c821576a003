import { GZipInfoData } from '../info/gzipInfoData';
import { UserGenericData } from '../info/userGenericData';
import { UserInfoData } from '../info/userInfoData';
import { registerClassPath } from '../net/codec/classPaths';
import { ArenaBattleLog } from './arenaBattleLog';
import { ChatInfoItem } from './chatInfoItem';
import { GenUserRankData } from './genUserRankData';

/** The classes behind the paths of the message schema. */
export function registerRecords(): void {
  registerClassPath('app.projectCore.info.UserInfoData', UserInfoData);
  registerClassPath('app.projectCore.info.GZipInfoData', GZipInfoData);
  registerClassPath('app.projectCore.info.UserGenericData.instance', UserGenericData.instance);
  registerClassPath('genlib.services.rank.GenUserRankData', GenUserRankData);
  registerClassPath('genlib.services.chat.ChatInfoItem', ChatInfoItem);
  registerClassPath('genlib.services.arena.ArenaBattleLog', ArenaBattleLog);
}
