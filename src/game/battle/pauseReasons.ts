// Pause reasons of the panels that stop the battle clock while they are open.

export const HELPER_PANEL = 'helper';
export const PAUSE_PANEL = 'pause';
