/** Whether a request is for a single record, or for all records at once. */
export const RequestScope = { one: false, all: true } as const;
