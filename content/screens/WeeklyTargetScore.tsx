// Comes for a moment: how much nearer the target of the week has come.

import { Component, Controller, Image, Package, Text, Use } from '#screen/elements';
import { ProgressBar } from '../kit/bars';
import { icon, tag } from '../kit/marks';
import { hudPlate } from '../kit/surfaces';
import { style } from '../kit/text';

export default (
  <Package name="WeeklyTargetScore" id="am668fki">
    <ProgressBar name="ScoreBar" size={[320, 30]} color="green" />
    {/* High up, where rewards that are shown at the same time stay free. */}
    <Component name="WeeklyTargetScoreMain" id="zb971" size={[640, 1136]} opaque={false}>
      <Controller name="c1" pages={['reached', 'counting']} selected={1} />
      <Image name="img_bg" src={hudPlate()} at={[90, 110]} size={[460, 99]} touchable={false} />
      <Image name="img_target" src={icon('bullseye', 64)} at={[106, 124]} touchable={false} />
      <Text name="txt_name" {...style.hud} align="left" at={[186, 116]} size={[340, 38]} autoSize="shrink" />
      <Use name="bar_progress" is="ScoreBar" at={[186, 158]} value={0} />
      <Text name="txt_progress" {...style.hud} at={[186, 156]} size={[320, 32]} />
      <Image name="img_done" src={tag('已达成', 'confirm', 22)} at={[442, 116]} show={{ c1: [0] }} />
    </Component>
  </Package>
);
