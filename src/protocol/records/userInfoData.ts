import type { ByteReader, ByteWriter } from '../../base/bytes';

const parseObject = (text: string): object => {
  try {
    return text ? JSON.parse(text) : {};
  } catch {
    return {};
  }
};

/** Identifies the changed member in a push about a player's public data. */
export const InfoKey = {
  NAME: 1,
  PROFILE_PICTURE: 2,
  PROFILE_FRAME: 3,
  UNION: 4,
  POWER: 5,
  LEVEL: 6,
  PROFILE_EXTRAS: 7,
  AUTH: 8,
} as const;

interface GameExt {
  fashionId?: number;
}

/** Public data of a player. */
export class UserInfoData {
  userUID = 0;
  nickName = '';
  headPortrait = '';
  headPortraitFrame = '';
  level = 1;
  /** Combat power. */
  battleNumber = 0;
  /** Guild. */
  unionName = '';
  /** JSON text that contains `fashionId`. */
  gameExt = '';
  /** Province and city, separated by "|". */
  countryCode = '';
  registTime = 0;
  subZoneId = 0;
  platformId = '';
  /** Restrictions such as a chat ban, as JSON text. Stored copies contain this name. */
  private _auth = '';
  private _ext: GameExt | null = null;

  /** Creates an instance from a stored plain object. */
  static fromObject(source: Partial<UserInfoData> & { auth?: string }): UserInfoData {
    const info = new UserInfoData();
    const members = info as unknown as Record<string, unknown>;
    for (const [key, value] of Object.entries(source)) {
      const isPublicMember = key in info && !key.startsWith('_');
      if (isPublicMember && typeof value === typeof members[key]) members[key] = value;
    }
    // Plain copies of an instance have the private member `_auth` instead.
    info._auth = source.auth ?? (source as { _auth?: string })._auth ?? '';
    return info;
  }

  getGameExtObj(): GameExt {
    this._ext ??= parseObject(this.gameExt);
    return this._ext;
  }
  clearGameExtObj(): void {
    this._ext = null;
  }

  setAuthInfo(text: string): void {
    this._auth = text;
  }
  /** Returns the restrictions of the player, such as a chat ban. */
  getUserAuthInfo(): { userChatForbidden?: boolean | number } {
    return parseObject(this._auth);
  }

  readFromBytes(reader: ByteReader): void {
    this.userUID = reader.readDouble();
    this.nickName = reader.readUTF();
    this.headPortrait = reader.readUTF();
    this.headPortraitFrame = reader.readUTF();
    this.level = reader.readInt();
    this.battleNumber = reader.readDouble();
    this.unionName = reader.readUTF();
    this.gameExt = reader.readUTF();
    this.countryCode = reader.readUTF();
    this.registTime = reader.readDouble();
    this.subZoneId = reader.readInt();
    this.platformId = reader.readUTF();
    this._auth = reader.readUTF();
    this._ext = null;
  }

  writeToBytes(writer: ByteWriter): void {
    writer
      .writeDouble(this.userUID)
      .writeUTF(this.nickName)
      .writeUTF(this.headPortrait)
      .writeUTF(this.headPortraitFrame)
      .writeInt(this.level)
      .writeDouble(this.battleNumber)
      .writeUTF(this.unionName)
      .writeUTF(this.gameExt)
      .writeUTF(this.countryCode)
      .writeDouble(this.registTime)
      .writeInt(this.subZoneId)
      .writeUTF(this.platformId)
      .writeUTF(this._auth);
  }
}
