// The classes behind the names of the module table.

import type { GameModule } from '../framework/gameModule';

export const moduleClasses: Record<string, new () => GameModule> = {};
