// For lists of other players in a binary format outside the schema.

import type { ByteReader } from '../../base/bytes';

export class SimpleUserInfo {
  userUID = 0;
  platformId = '';
  nickName = '';
  photoURL = '';
  headFrame = '';
  countryCode = '';
  unionName = '我的工会';
  offlineTime = 0;
  registerTime = 0;
  totalCompetition = 0;

  readFromBytes(reader: ByteReader): this {
    this.userUID = reader.readDouble();
    this.platformId = reader.readUTF();
    this.nickName = reader.readUTF();
    this.photoURL = reader.readUTF();
    this.headFrame = reader.readUTF();
    this.countryCode = reader.readUTF();
    this.unionName = reader.readUTF();
    this.offlineTime = reader.readDouble();
    this.registerTime = reader.readDouble();
    this.totalCompetition = reader.readDouble();
    return this;
  }
}
export const parseOtherUserInfo = (reader: ByteReader): SimpleUserInfo =>
  new SimpleUserInfo().readFromBytes(reader);
