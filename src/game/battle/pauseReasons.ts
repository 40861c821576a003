// Panels that hold the battle's clock while they are open.

export const HELPER_PANEL = 'helper';
export const PAUSE_PANEL = 'pause';
