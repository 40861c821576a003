// Pause reasons of the panels that stop the battle clock while they are open.

export const INFO_PANEL = 'info';
export const PAUSE_PANEL = 'pause';
