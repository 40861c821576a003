// Shows how other players won a level.

import { Component, Instance, Package } from '#screen/elements';
import { PopupPanel } from '../uiKit/components';
import { LevelRecord } from './common/levelRecord';

export default (
  <Package name="LevelHelp" id="cojvezt2">
    <LevelRecord name="LevelStrategyItem" id="b6dk5v" width={520} />
    <Component name="LevelHelpMain" id="b6dk5q" size={[588, 640]}>
      <PopupPanel name="comp_panel" title="通关攻略" size={[588, 640]} />
      <Instance name="sp_strategy0" is="LevelStrategyItem" position={[34, 56]} />
      {/* The win with the lowest power. */}
      <Instance
        name="sp_strategy1"
        is="LevelStrategyItem"
        set={{ cntr_type: 'weakest' }}
        position={[34, 332]}
      />
    </Component>
  </Package>
);
