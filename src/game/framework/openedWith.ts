// What follows a screen's id when it is opened: the data that its controller takes, as its type says.

import type { ScreenName } from './moduleTable';

/** `module/moduleClasses.ts` fills this in. */
// biome-ignore lint/suspicious/noEmptyInterface: filled where the screens are.
export interface ScreenRegistry {}

type DataArgs<Data> = undefined extends Data ? [data?: Data] : [data: Data];
export type ScreenArgs<Name extends ScreenName> = DataArgs<
  Parameters<InstanceType<ScreenRegistry['classes'][`${Name}Module`]>['open']>[0]
>;
