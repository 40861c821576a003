// Short notification about progress towards the weekly target.

import { Component, Image, Instance, Package, StateController, Text } from '#screen/elements';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

export default (
  <Package name="WeeklyTargetScore" id="am668fki">
    <ProgressBar name="ScoreBar" size={[154, 28]} color="green" />
    {/* At the top left, where it covers neither the mine's controls nor newly drawn heroes. */}
    <Component name="WeeklyTargetScoreMain" id="zb971" size={[640, 1136]} blocksTouches={false}>
      <StateController name="c1" states={['reached', 'counting']} selected={1} />
      <Image name="img_bg" src={hudPanel()} position={[6, 126]} size={[220, 92]} touchable={false} />
      <Text name="txt_name" {...style.hud} position={[14, 132]} size={[204, 36]} autoSize="shrink" />
      <Image name="img_target" src={icon('bullseye', 38)} position={[14, 170]} touchable={false} />
      <Instance name="bar_progress" is="ScoreBar" position={[60, 175]} value={0} />
      <Text
        name="txt_progress"
        {...style.hud}
        position={[60, 172]}
        size={[154, 32]}
        show={{ c1: ['counting'] }}
      />
      <Image
        name="img_done"
        src={tag('已达成', 'confirm', 22)}
        position={[94, 172]}
        show={{ c1: ['reached'] }}
      />
    </Component>
  </Package>
);
