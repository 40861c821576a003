// Constants of friends, chat and rankings, shared by the client and the server.

/** Relation between two players. */
export const Relation = { requester: 0, friend: 1, blocked: 2, removed: 3 } as const;
export const FriendOp = { apply: 1, block: 2, remove: 3 } as const;
export type FriendOp = (typeof FriendOp)[keyof typeof FriendOp];
export const GiftOp = { give: 0, receive: 1 } as const;
export type GiftOp = (typeof GiftOp)[keyof typeof GiftOp];

/** WORLD and PUBLIC both reach all players of the zone, but the chat screen only has a tab for WORLD. */
export const ChatChannel = { WORLD: 1, PUBLIC: 2, CROSS_SERVER: 3, SYSTEM: 5, PRIVATE: 7 } as const;
/** `msgType` of system messages. */
export const SYSTEM_MESSAGE_TYPE = 1;

export const RankType = { mainLevel: 1, power: 2, tower: 3 } as const;
