// Upgrades a skill of the house.

import { Component, DynamicImage, Image, Instance, Package, RichText } from '#screen/elements';
import { nextArrow } from '../uiKit/arrow';
import { Heading, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [560, 600];

/** Heading and a card with the effect of a level. */
const effect = (name: string, label: string, y: number, fill: string) => [
  <Heading text={label} position={[34, y]} width={WIDTH - 68} />,
  <LightPanel position={[32, y + 36]} size={[496, 80]} />,
  <RichText
    name={name}
    {...style.body}
    color={fill}
    leading={6}
    align="center"
    valign="middle"
    position={[48, y + 42]}
    size={[464, 66]}
    autoSize="shrink"
  />,
];

export default (
  <Package name="CastleUpgradeSkill" id="szaw058y">
    <Component name="CastleUpgradeSkillMain" id="r8mh0" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="技能升级" size={[WIDTH, HEIGHT]} />
      <DynamicImage name="img_camp" position={[232, 44]} size={[96, 96]} fit="contain" />
      {effect('lb_curr', '当前效果', 152, color.text)}
      <Image src={nextArrow('down')} position={[263, 276]} touchable={false} />
      {effect('lb_next', '下一级', 320, color.positive)}
      <Instance name="sp_check" is="Common/C_CostComp" position={[40, 482]} size={[220, 38]} />
      <Instance
        name="btn_battle"
        is="Common/C_ButtonP1"
        title="升级"
        position={[300, 470]}
        size={[220, 64]}
      />
    </Component>
  </Package>
);
