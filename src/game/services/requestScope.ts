/** Whether a request is for a single record, or for all records at once. */
export const RequestScope = { single: false, all: true } as const;
export type RequestScope = (typeof RequestScope)[keyof typeof RequestScope];
