// Claims level rewards, one by one or all together.

import { Component, Image, Instance, List, Package, Text } from '#screen/elements';
import { tag } from '../uiKit/badges';
import { SquareButton } from '../uiKit/buttons';
import { HudPanel, PopupPanel } from '../uiKit/components';
import { NotificationBadge } from './common/components';
import { StarRewards } from './common/starRewards';

const [WIDTH, HEIGHT] = [588, 440];
const CENTER_X = WIDTH / 2;

export default (
  <Package name="LevelAward" id="5olwme3f">
    <StarRewards id="ns0w5s" name="ChallengeRewardBox" />
    <SquareButton name="PreviousButton" kind="primary" size={50} symbol="left" />
    <SquareButton name="NextButton" kind="primary" size={50} symbol="right" />
    <Component name="ChallengeLevelComp" id="ns0w5q" size={[WIDTH, HEIGHT]} blocksTouches={false}>
      <Text
        name="txt_level"
        font="ui://Challenge/LevelFont"
        fontSize={46}
        align="center"
        valign="middle"
        position={[CENTER_X - 150, 56]}
        size={[300, 48]}
      />
      <Instance name="btn_info" is="Challenge/InfoButton" position={[496, 58]} />
      <Instance
        name="comp_star"
        is="Common/C_Star"
        position={[CENTER_X - 53, 106]}
        scale={2}
        touchable={false}
      />
      <HudPanel position={[90, 176]} size={[408, 132]} />
      <Instance name="comp_bar" is="StarBar" position={[CENTER_X - 145, 244]} value={0} touchable={false} />
      <List
        name="list_reward"
        item="ChallengeRewardBox"
        layout="row"
        position={[CENTER_X - 195, 186]}
        size={[390, 112]}
      />
      {/* "ylq" stands for 已领取, claimed. */}
      <Image
        name="img_ylq"
        src={tag('已领取', 'confirm', 24)}
        position={[CENTER_X - 46, 224]}
        rotation={-6}
      />
      <Instance name="btn_left" is="PreviousButton" position={[32, 216]} />
      <Instance name="btn_right" is="NextButton" position={[506, 216]} />
      <NotificationBadge name="comp_redL" corner={[80, 218]} />
      <NotificationBadge name="comp_redR" corner={[554, 218]} />
      <Instance name="btn_gainall" is="Common/C_ButtonP4" title="一键领取" position={[CENTER_X - 100, 336]} />
    </Component>
    <Component name="LevelAwardMain" id="kk2z0" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="星级奖励" size={[WIDTH, HEIGHT]} />
      <Instance name="comp_level" is="ChallengeLevelComp" />
    </Component>
  </Package>
);
