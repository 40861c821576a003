// Replies of the web requests before the game starts, by path.

/** A zone is one of several game servers, each with its own players. */
export interface ZoneInfo {
  zoneId: number;
  zoneName: string;
  /** Negative: hidden. 0: maintenance. Positive: open. */
  zoneStatus: number;
  /** Negative: all devices. 0: all except iOS. 1: iOS only. */
  zoneType: number;
  masterZoneId?: number;
  /** Opening time in ms. */
  startTime: number;
  zoneVersion?: string;
}
/** A zone in which the account has a player. */
export interface MyZoneInfo {
  zoneId: number;
  zoneName?: string;
  zoneStatus?: number;
  /** Time of the last visit. */
  onlineTime?: number;
}

/** If `result` isn't 0, only `message` and `names` can be set. */
export interface LoginReply {
  result: number;
  message: string;
  /** Free names, if the chosen one can't be used. */
  names?: string[];
  subZoneId?: number;
  masterZoneId?: number;
  /** Player ID. `userUID` is the same. */
  userId?: number;
  userUID?: number;
  /** Creation time of the player in ms. */
  registTime?: number;
  isFirstLogin?: boolean;
  ip?: string;
}

export interface WebReplies {
  'user/login.do': LoginReply;
  'user/version.do': {
    version: string;
    message?: string;
    /** "1": `zoneType` limits zones to certain devices. */
    splitZone: string;
    /** "1": the identity check applies to all zones. */
    enableCertCheck: string;
    /** Otherwise, IDs of the zones with a weaker check: "3,15", or "-1" for all. */
    weakCertCheckZones: string;
  };
  'zone/getMine.do': {
    result?: number;
    message?: string;
    /** Missing if the request was invalid. */
    zoneResult?: { lastZoneId: number; mineZones: MyZoneInfo[] };
    sessionInfo?: string;
    extInfo?: string | { uid?: string };
  };
  'zone/get.do': { zoneInfos: ZoneInfo[] };
  /** Either the `Notice` itself, or an object whose only member `notice` is the JSON text of the `Notice`. */
  'notice/get.do': Notice;
}
/** Announcement on the title screen. */
export interface Notice {
  title?: string;
  /** Text of the announcement. */
  notice?: string;
}
