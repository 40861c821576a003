// Selects the team slot of a hero.

import { Component, Image, Instance, List, Package, Text } from '#screen/elements';
import { InlinePopupPanel, InsetPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { CARD, formationCards, heroPedestal } from './hero/cards';

const [WIDTH, HEIGHT] = [588, 552];
/** Positions of the feet: four heroes in the front row, four behind them. */
const SLOT_POSITIONS = Array.from({ length: 8 }, (_, i) => [93 + 134 * (i % 4), i < 4 ? 222 : 384]);

export default (
  <Package name="HeroFormation" id="ln1stphn">
    {formationCards}
    <Component name="HeroFormationMain" id="sgyd0" size={[WIDTH, HEIGHT]}>
      <InlinePopupPanel title="选择位置" size={[WIDTH, HEIGHT]} />
      <List
        name="list_careernum"
        item="HeroCareerNum"
        layout="row"
        gap={[14, 0]}
        align="center"
        position={[54, 50]}
        size={[480, 36]}
      />
      <InsetPanel position={[28, 96]} size={[532, 356]} />
      {SLOT_POSITIONS.map(([x, y], i) => (
        <Image name={`img_pedestal${i}`} src={heroPedestal} position={[x - 66, y - 24]} touchable={false} />
      ))}
      {SLOT_POSITIONS.map(([x, y], i) => (
        <Instance
          name={`comp_hero${i}`}
          is="HeroFormationAvatarComp"
          position={[x - CARD.width / 2, y - CARD.feetY]}
        />
      ))}
      <Text
        text="点击发光的位置上阵"
        {...style.body}
        align="center"
        valign="middle"
        position={[34, 460]}
        size={[520, 40]}
      />
    </Component>
  </Package>
);
