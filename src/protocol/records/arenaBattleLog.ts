import type { ByteReader, ByteWriter } from '../../base/bytes';

/** Log entry of an arena battle, for both players. */
export class ArenaBattleLog {
  startBattleUserId = 0;
  targetUserUID = 0;
  battleTime = 0;
  beatBack = 0;
  score = 0;
  changedScore = 0;
  winState = 0;
  replayBattleId = 0;

  readFromBytes(reader: ByteReader): void {
    this.startBattleUserId = reader.readDouble();
    this.targetUserUID = reader.readDouble();
    this.battleTime = reader.readDouble();
    this.beatBack = reader.readInt();
    this.score = reader.readDouble();
    this.changedScore = reader.readDouble();
    this.winState = reader.readInt();
    this.replayBattleId = reader.readDouble();
  }

  writeToBytes(writer: ByteWriter): void {
    writer
      .writeDouble(this.startBattleUserId)
      .writeDouble(this.targetUserUID)
      .writeDouble(this.battleTime)
      .writeInt(this.beatBack)
      .writeDouble(this.score)
      .writeDouble(this.changedScore)
      .writeInt(this.winState)
      .writeDouble(this.replayBattleId);
  }
}
