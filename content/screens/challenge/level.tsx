// The next level: name, three chests and the battle button.

import { Component, Image, Instance, List, Text } from '#screen/elements';
import { outlinedText } from '../../art/outlinedText';
import { draw, svgImage } from '../../art/svg';
import { BitmapFont, DIGITS } from '../../uiKit/bitmapFont';
import { BattleButton, SquareButton } from '../../uiKit/buttons';
import { BUTTON_COLORS } from '../../uiKit/palette';
import { RIBBON_OUTLINE, RIBBON_TAIL, ribbon } from '../../uiKit/ribbon';
import { NotificationBadge } from '../common/components';
import { StarRewards } from '../common/starRewards';

/** Font for the names of levels, with two characters as "d" and "g": "d12g" is displayed as 第12关. */
const LEVEL_FONT = 'ui://Challenge/LevelFont';

const TITLE_WIDTH = 340;

const title = [
  <BitmapFont
    name="LevelFont"
    size={36}
    textByChar={{ ...DIGITS, d: '第', g: '关', '-': '-' }}
    outlineColor="#6f0f28"
  />,
  <SquareButton name="InfoButton" kind="secondary" size={44} symbol="none">
    <Image
      name="img_i"
      src={svgImage(
        44,
        44,
        outlinedText('i', { size: 26, outlineColor: BUTTON_COLORS.secondary.outline, outlineWidth: 6 }),
        {
          topLeft: [-22, -20],
        },
      )}
    />
  </SquareButton>,
  /** Ribbon with the name of the level. */
  <Component name="LevelInfoComp" id="dbn35y" size={[TITLE_WIDTH, 64]} blocksTouches={false}>
    <Image
      name="img_ribbon"
      src={ribbon('red')}
      position={[-RIBBON_TAIL - RIBBON_OUTLINE, -3]}
      size={[TITLE_WIDTH + 2 * (RIBBON_TAIL + RIBBON_OUTLINE), 80]}
    />
    <Text
      name="txt_level"
      font={LEVEL_FONT}
      fontSize={46}
      align="center"
      valign="middle"
      position={[20, 5]}
      size={[270, 46]}
    />
    <Instance name="btn_info" is="InfoButton" position={[282, 7]} />
  </Component>,
];

const starsBackground = svgImage(
  392,
  124,
  draw((defs) => {
    const shadow = '<rect x="0" y="5" width="392" height="119" rx="24" fill="#140a28" opacity=".3"/>';
    const outline = '<rect x="0" y="0" width="392" height="119" rx="24" fill="#2b1a3c" />';
    const edge = '<rect x="3" y="3" width="386" height="112" rx="21" fill="#8f8ae0" />';
    const surface = `<rect x="3" y="5.5" width="386" height="109" rx="20" fill="${defs.gradient('#4a4299', '#2a2261')}" />`;
    const goldenLine =
      '<rect x="8" y="10" width="376" height="99" rx="16" fill="none" stroke="#ffc94a" stroke-opacity=".55" stroke-width="2.5"/>';
    return `
    ${shadow}${outline}
    ${edge}${surface}
    ${goldenLine}`;
  }),
);

const stars = [
  <StarRewards id="dbn36g" />,
  <SquareButton name="PreviousButton" kind="primary" size={50} symbol="left" />,
  <SquareButton name="NextButton" kind="primary" size={50} symbol="right" />,
  <Component name="LevelInfo2Comp" id="dbn36i" size={[500, 124]} blocksTouches={false}>
    <Image name="img_background" src={starsBackground} position={[54, 0]} />
    <Instance name="comp_bar" is="StarBar" position={[105, 64]} value={0} />
    <List name="list_reward" item="LevelStarReward" layout="row" position={[55, 4]} size={[390, 112]} />
    <Instance name="btn_left" is="PreviousButton" position={[2, 34]} />
    <Instance name="btn_right" is="NextButton" position={[448, 34]} />
    <NotificationBadge name="comp_redL" corner={[50, 36]} />
    <NotificationBadge name="comp_redR" corner={[496, 36]} />
  </Component>,
];

const battleButton = (
  <BattleButton name="LobbyFightButton" id="f6lk51" title="开始战斗" priceIcon="high-voltage" />
);

export const level = [title, stars, battleButton];
