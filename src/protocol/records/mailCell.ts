/** A mail as the server keeps it. */
export interface MailCell {
  id: number;
  /** Receiver, sender, template. */
  tId: number;
  fId: number;
  sId: number;
  /** Title and text. */
  t: string;
  c: string;
  /** Reward text. */
  a: string;
  /** Values for the text. */
  p: string;
  /** Bits: 1 read, 2 claimed, 4 deleted. */
  sts: number;
  /** Sent and expired. */
  ct: number;
  et: number;
  /** 1: the reward is given for watching a video. */
  ad: number;
}
