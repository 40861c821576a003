// The player's own profile.

import { Component, DynamicImage, Instance, Package, Text } from '#screen/elements';
import { ProgressBar } from '../uiKit/bars';
import { SquareButton } from '../uiKit/buttons';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { FightingHeroes } from './social/players';

const [WIDTH, HEIGHT] = [588, 780];

export default (
  <Package name="Player" id="q5dz7185">
    <SquareButton name="RenameButton" kind="secondary" size={46} iconName="pencil" />
    <ProgressBar name="ExpBar" size={[340, 26]} color="blue" />
    <Component name="PlayerMain" id="bwdn0" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="comp_bg" title="个人信息" size={[WIDTH, HEIGHT]} />
      <DynamicImage name="img_headF" position={[36, 62]} size={[124, 124]} fit="fill" />
      <DynamicImage name="img_head" position={[48, 74]} size={[100, 100]} fit="fill" />
      <Text
        name="txt_name"
        {...style.heading}
        position={[184, 60]}
        size={[300, 40]}
        autoSize="shrink"
        singleLine
      />
      <Instance name="btn_rename" is="RenameButton" position={[496, 56]} />
      <Text name="txt_id" {...style.bodySecondary} position={[184, 104]} size={[340, 28]} />
      <Instance name="bar_exp" is="ExpBar" position={[184, 144]} touchable={false} />
      <Text name="txt_exp" {...style.hud} position={[184, 142]} size={[340, 28]} />
      <FightingHeroes y={206} />
      <Instance name="btn_gxh" is="Common/C_ButtonP1" title="更换头像" position={[68, 576]} />
      <Instance name="btn_setting" is="Common/C_ButtonP2" title="设置" position={[320, 576]} />
      <Instance name="btn_Suggest" is="Common/C_ButtonP2" title="推荐阵容" position={[68, 662]} />
      <Instance name="btn_quit" is="Common/C_ButtonP3" title="切换区服" position={[320, 662]} />
    </Component>
  </Package>
);
