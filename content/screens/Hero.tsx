// The team and all other heroes.

import { Component, DynamicImage, Group, Image, Instance, List, Package, Text } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { SquareButton, TabButton } from '../uiKit/buttons';
import { panel, powerBackground } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge, StageBackdrop } from './common/components';
import { CARD, cards, heroPedestal } from './hero/cards';

const LIST_Y = 430;
/** Positions of the feet: four heroes in the front row, four behind them. */
const SLOT_POSITIONS = Array.from({ length: 8 }, (_, i) => [92 + 152 * (i % 4), i < 4 ? 270 : 394]);

const HELP_TEXT = `队伍最多八名英雄，每场战斗最多选五名出战。
同一职业最多上阵两名，同名英雄只能上阵一名。
长按下方的英雄，拖到空位即可上阵。`;

const formationHelp = (
  <Component name="FormationHelp" size={[640, 1136]}>
    <StageBackdrop />
    <Image
      name="img_panel"
      src={panel()}
      position={[50, 400]}
      size={[540, 268]}
      constraints="middle-middle"
    />
    <Text
      name="txt_help"
      text={HELP_TEXT}
      {...style.body}
      leading={14}
      align="center"
      valign="middle"
      position={[80, 426]}
      size={[480, 200]}
      constraints="middle-middle"
    />
  </Component>
);

export default (
  <Package name="Hero" id="rlqqztlm">
    {cards}
    {formationHelp}
    <TabButton name="TeamButton" id="k58g10" width={116}>
      <NotificationBadge corner={[116, 4]} />
    </TabButton>
    <SquareButton name="RenameButton" kind="secondary" size={46} iconName="pencil" />

    <Component name="HeroMain" id="k58gy" size={[640, 1136]}>
      <DynamicImage name="img_bg" position={[0, -10]} size={[640, 470]} fit="fill" />
      <Image name="img_power" src={powerBackground()} position={[494, 112]} size={[138, 37]} />
      <Image name="img_swords" src={icon('crossed-swords', 30)} position={[500, 113]} />
      <Text name="lb_power" {...style.hudGold} position={[530, 112]} size={[98, 32]} autoSize="shrink" />

      {/* All pedestals come first, so that none covers a hero. */}
      {SLOT_POSITIONS.map(([x, y], i) => (
        <Image name={`img_pedestal${i}`} src={heroPedestal} position={[x - 66, y - 24]} />
      ))}
      {SLOT_POSITIONS.map(([x, y], i) => (
        <Instance
          name={`comp_hero${i}`}
          is="HeroAvatarComp"
          position={[x - CARD.width / 2, y - CARD.feetY]}
        />
      ))}
      {/* Drawn in front of the heroes, because their heads would cover it. */}
      <List
        name="list_team"
        item="TeamButton"
        layout="row"
        gap={[4, 0]}
        selection="single"
        position={[10, 102]}
        size={[356, 58]}
      />
      <Instance name="btn_rename" is="RenameButton" position={[386, 108]} />
      <Instance name="btn_help" is="Common/ButtonHelp" position={[440, 107]} />

      <Image name="img_panel" src={panel()} position={[-16, LIST_Y]} size={[672, 760]} constraints="height" />
      <List
        name="list_careernum"
        item="HeroCareerNum"
        layout="row"
        gap={[8, 0]}
        position={[18, LIST_Y + 24]}
        size={[404, 36]}
      />
      <Text
        name="txt_own"
        text="已拥有"
        {...style.bodySecondary}
        align="right"
        position={[430, LIST_Y + 28]}
        size={[96, 28]}
      />
      <Text name="lb_heronum" {...style.attribute} position={[534, LIST_Y + 24]} size={[96, 34]} />
      <Instance name="tab" is="Common/C_HeroTab" position={[14, LIST_Y + 62]} />
      <List
        name="list_hero"
        item="HeroBoxComp"
        layout="flowRow"
        perLine={4}
        gap={[0, -2]}
        scroll="vertical"
        position={[9, LIST_Y + 130]}
        size={[624, 372]}
        constraints="height"
      />
      <Text
        name="txt_empty"
        text={'英雄都上阵了\n招募更多英雄，壮大你的队伍'}
        {...style.bodySecondary}
        leading={14}
        align="center"
        valign="middle"
        position={[70, LIST_Y + 250]}
        size={[500, 100]}
        constraints="middle-middle"
        visible={false}
        touchable={false}
      />
      <Instance
        name="btn_handbook"
        is="Common/C_ButtonP9"
        title="图鉴"
        position={[96, 944]}
        constraints="bottom-bottom"
      />
      {/* "Gongming" stands for 共鸣, resonance. */}
      <Instance
        name="btn_gongming"
        is="Common/C_ButtonP9"
        title="共鸣"
        position={[255, 944]}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_up"
        is="Common/C_ButtonP9"
        title="升阶"
        position={[414, 944]}
        constraints="bottom-bottom"
      />

      {/* Dragged hero, which follows the pointer. */}
      <Instance name="drapAvatar" is="HeroAvatar" visible={false} touchable={false} />
      <Group name="gp_formation" visible={false}>
        <Instance name="formation" is="FormationHelp" constraints={['width', 'height']} />
      </Group>
    </Component>
  </Package>
);
