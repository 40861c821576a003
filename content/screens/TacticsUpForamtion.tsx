// Selects the team tactic to replace.

import { Component, DynamicImage, Instance, Package, Text } from '#screen/elements';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { TacticsCell } from './hero/tactics';

export default (
  <Package name="TacticsUpForamtion" id="r7lq8bzz">
    <TacticsCell name="HeroTacticsItem" id="hxlk2" />
    <Component name="TacticsUpForamtionMain" id="hxlk0" size={[588, 560]}>
      <PopupPanel title="替换战术" size={[588, 560]} />
      <Text text="选择要换下的战术" {...style.body} align="center" position={[34, 56]} size={[520, 32]} />
      <InsetPanel position={[34, 96]} size={[520, 200]} />
      <DynamicImage name="loader_avatar" position={[294, 276]} size={[1, 1]} touchable={false} />
      <InsetPanel position={[34, 308]} size={[520, 206]} />
      {[0, 1, 2].map((i) => (
        <Instance name={`sp_skill${i}`} is="HeroTacticsItem" position={[56 + i * 168, 334]} />
      ))}
    </Component>
  </Package>
);
