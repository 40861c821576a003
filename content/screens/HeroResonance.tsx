// Bonuses for strong heroes in the teams: one list for each of the two highest ranks.

import { Component, DynamicImage, Image, List, Package, RichText, Text } from '#screen/elements';
import { checkboxImage } from '../uiKit/buttonImages';
import { InlinePopupPanel, LightPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 880];
const CELL_SIZE = { width: 262, height: 110 };
const LISTS = [
  { name: 'gp_left', title: '传说共鸣', x: 26, titleColor: color.accent },
  { name: 'gp_right', title: '神话共鸣', x: 300, titleColor: color.negative },
];

export default (
  <Package name="HeroResonance" id="lhg0k06b">
    <Component name="HeroResonanceItem" id="sgyd9" size={[CELL_SIZE.width, CELL_SIZE.height]}>
      <LightPanel position={[0, 0]} size={[CELL_SIZE.width, CELL_SIZE.height - 4]} />
      <RichText
        name="lbl_des"
        {...style.body}
        fontSize={18}
        leading={6}
        valign="middle"
        position={[14, 6]}
        size={[CELL_SIZE.width - 24, CELL_SIZE.height - 16]}
      />
      <Image
        name="img_reached"
        src={checkboxImage('checked')}
        position={[CELL_SIZE.width - 34, -4]}
        size={[30, 30]}
        visible={false}
      />
    </Component>
    <Component name="HeroResonanceMain" id="sgyd0" size={[WIDTH, HEIGHT]}>
      <InlinePopupPanel title="英雄共鸣" size={[WIDTH, HEIGHT]}>
        <DynamicImage name="img_bg" position={[18, 18]} size={[552, 176]} fit="fill" touchable={false} />
      </InlinePopupPanel>
      <Text
        text="上阵的传说、神话英雄越多，全队越强"
        {...style.bodySecondary}
        align="center"
        position={[30, 204]}
        size={[528, 28]}
      />
      {LISTS.map(({ name, title, x, titleColor }) => [
        <Text
          text={title}
          {...style.heading}
          color={titleColor}
          align="center"
          position={[x, 234]}
          size={[CELL_SIZE.width, 34]}
        />,
        <List
          name={name}
          item="HeroResonanceItem"
          layout="column"
          gap={[0, 4]}
          position={[x, 272]}
          size={[CELL_SIZE.width, 5 * CELL_SIZE.height + 16]}
        />,
      ])}
    </Component>
  </Package>
);
