// What follows a screen's id when it is opened: the data that its controller takes, as its type says.

import type { ScreenName } from './moduleTable';

/** `module/moduleClasses.ts` fills this in. */
// biome-ignore lint/suspicious/noEmptyInterface: filled where the screens are.
export interface Screens {}

type Taken<Data> = undefined extends Data ? [data?: Data] : [data: Data];
export type With<Name extends ScreenName> = Taken<
  Parameters<InstanceType<Screens['classes'][`${Name}Module`]>['open']>[0]
>;
