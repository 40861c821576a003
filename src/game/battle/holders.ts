// Panels that hold the battle's clock while they are open.

export const HELPER = 'helper';
export const PAUSE = 'pause';
