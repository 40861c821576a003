// The three chests of a level: for winning, and for keeping half or all of the house's health.

import { Component, Image, Instance, Text, type TextProps } from '#screen/elements';
import { svgImage, transform } from '../../art/svg';
import { chest } from '../../art/treasure';
import { starDrawing } from '../../uiKit/badges';
import { ProgressBar } from '../../uiKit/bars';
import { style } from '../../uiKit/text';

const starChest = (state: 'open' | 'closed') =>
  svgImage(
    92,
    74,
    `${transform(chest('blue', { isOpen: state === 'open' }), { x: 42, y: 38, scale: 1.04 })}${transform(starDrawing(), { x: 70, y: 56, scale: 0.95 })}`,
  );

interface StarRewardsProps {
  id: string;
  name?: string;
  /** Text style of the labels below the chests, for backgrounds that aren't dark. */
  labelStyle?: Partial<TextProps>;
}
/** Level chests. Each package needs its own components. */
export const StarRewards = ({
  id,
  name = 'LevelStarReward',
  labelStyle = style.caption,
}: StarRewardsProps) => [
  <Component name="ChestButton" size={[92, 74]} button>
    <Image name="img_chest" src={starChest('closed')} />
  </Component>,
  <Component name={name} id={id} size={[130, 112]}>
    <Instance name="btn_reward" is="ChestButton" position={[19, 0]} pivot={[0.5, 0.5]} />
    <Image name="img_Null" src={starChest('open')} position={[19, 0]} visible={false} />
    <Text name="txt_condition" {...labelStyle} fontSize={20} position={[0, 78]} size={[130, 30]} />
  </Component>,
  <ProgressBar name="StarBar" size={[290, 16]} color="gold" />,
];
