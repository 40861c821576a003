// Types of the data that screens are opened with, derived from their controllers.

import type { ScreenName } from './screenTable';

/** Extended by `module/moduleClasses.ts`. */
// biome-ignore lint/suspicious/noEmptyInterface: filled where the screens are.
export interface ScreenRegistry {}

type DataArgs<Data> = undefined extends Data ? [data?: Data] : [data: Data];
/** Arguments of `openModule` after the ID: the screen's data, or none if its controller needs no data. */
export type ScreenArgs<Name extends ScreenName> = DataArgs<
  Parameters<InstanceType<ScreenRegistry['classes'][`${Name}Module`]>['open']>[0]
>;
