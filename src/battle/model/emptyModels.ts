// Empty models, for modes that add their own state.

import { BattleModelBase } from '../core/scene/battleModel';

export class MapModel extends BattleModelBase {
  constructor() {
    super('mapModel');
  }
}
export class RoundModel extends BattleModelBase {
  constructor() {
    super('roundModel');
  }
}
export class BattleCustomModelBase extends BattleModelBase {
  constructor() {
    super('customModeModel');
  }
}
