import type { ByteReader, ByteWriter } from '../../base/bytes';
import { UserInfoData } from './userInfoData';

/** An entry of a ranking. */
export class GenUserRankData {
  userInfo = new UserInfoData();
  rankValue = 0;
  rankExt = 0;
  rankUpdateTime = 0;
  lastRank = 0;

  readFromBytes(reader: ByteReader): void {
    this.userInfo.readFromBytes(reader);
    this.rankValue = reader.readDouble();
    this.rankExt = reader.readDouble();
    this.rankUpdateTime = reader.readDouble();
    this.lastRank = reader.readInt();
  }

  writeToBytes(writer: ByteWriter): void {
    this.userInfo.writeToBytes(writer);
    writer
      .writeDouble(this.rankValue)
      .writeDouble(this.rankExt)
      .writeDouble(this.rankUpdateTime)
      .writeInt(this.lastRank);
  }
}
