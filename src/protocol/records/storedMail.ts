/** A mail as it is stored by the server. */
export interface StoredMail {
  id: number;
  /** Receiver ID. */
  tId: number;
  /** Sender ID. */
  fId: number;
  /** Template ID. */
  sId: number;
  /** Title. */
  t: string;
  /** Text. */
  c: string;
  /** Rewards, "type:id:count#…". */
  a: string;
  /** Values for the placeholders in the text. */
  p: string;
  /** Bit mask: 1 read, 2 claimed, 4 deleted. */
  sts: number;
  /** Time of sending. */
  ct: number;
  /** Time of expiry. */
  et: number;
  /** 1: the reward requires a rewarded ad. */
  ad: number;
}
