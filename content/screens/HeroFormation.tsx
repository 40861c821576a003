// Selects the team slot of a hero.

import { Component, Image, Instance, List, Package, Text } from '#screen/elements';
import { InlinePopupPanel, InsetPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { CARD, formationCards, heroPedestal } from './hero/cards';

const [WIDTH, HEIGHT] = [624, 552];
const MARGIN = 28;
const CONTENT_WIDTH = WIDTH - 2 * MARGIN;
/** Wide enough that the next hero's career doesn't cover a level with three digits. */
const SLOT_SPACING = 144;
/** Positions of the feet: four heroes in the front row, four behind them. */
const SLOT_POSITIONS = Array.from({ length: 8 }, (_, i) => [
  WIDTH / 2 + SLOT_SPACING * ((i % 4) - 1.5),
  i < 4 ? 222 : 384,
]);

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
        position={[MARGIN, 50]}
        size={[CONTENT_WIDTH, 36]}
      />
      <InsetPanel position={[MARGIN, 96]} size={[CONTENT_WIDTH, 356]} />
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
        position={[MARGIN, 460]}
        size={[CONTENT_WIDTH, 40]}
      />
    </Component>
  </Package>
);
