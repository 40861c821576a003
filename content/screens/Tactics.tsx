// Tactics outside of the team, a page of the player's role screen.

import { Component, Image, List, Package } from '#screen/elements';
import { panel } from '../uiKit/panels';
import { TacticsCell } from './hero/tactics';

export default (
  <Package name="Tactics" id="rb3avhrq">
    <TacticsCell name="TacticsItem" id="hxlk2" />
    <Component name="TacticsMain" id="hxlk0" size={[640, 400]} blocksTouches={false}>
      <Image
        name="img_panel"
        src={panel()}
        position={[6, 0]}
        size={[628, 400]}
        constraints={['width', 'height']}
      />
      <List
        name="list_skill"
        item="TacticsItem"
        layout="flowRow"
        perLine={4}
        gap={[4, 4]}
        scroll="vertical"
        padding={[10, 0, 8, 4]}
        position={[28, 20]}
        size={[584, 356]}
        constraints={['width', 'height']}
      />
    </Component>
  </Package>
);
