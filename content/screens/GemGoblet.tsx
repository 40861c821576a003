// Goblet that collects diamonds from won levels. The player can buy its content when it is full.

import { Component, DynamicImage, Image, Instance, Package, Text } from '#screen/elements';
import { rays } from '../art/light';
import { svgImage } from '../art/svg';
import { goblet } from '../art/treasure';
import { icon } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { PushButton } from '../uiKit/buttons';
import { TitleRibbon } from '../uiKit/components';
import { panel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const [WIDTH, HEIGHT] = [588, 700];
const cup = svgImage(260, 256, goblet(210), { topLeft: [-130, -136] });

export default (
  <Package name="GemGoblet" id="mqe4uzxg">
    <ProgressBar name="GobletBar" size={[400, 34]} color="blue" title="valueAndMax" fontSize={22} />
    <PushButton name="PayButton" payment="money" size={[260, 84]} hasShine />
    <Component name="GemGobletMain" id="kojt0" size={[WIDTH, HEIGHT]}>
      <Image name="img_panel" src={panel()} size={[WIDTH, HEIGHT + 8]} />
      <DynamicImage name="img_bg" size={[10, 10]} visible={false} />
      <Image
        name="img_rays"
        src={rays()}
        position={[44, 40]}
        size={[500, 420]}
        alpha={0.7}
        touchable={false}
      />
      <TitleRibbon text="钻石圣杯" position={[134, -32]} width={320} />
      <Instance name="btn_close" is="Common/ButtonClose" position={[WIDTH - 52, -20]} />
      <Image name="img_cup" src={cup} position={[164, 78]} touchable={false} />
      <Image name="img_gem" src={icon('gem-stone', 52)} position={[196, 356]} touchable={false} />
      <Text
        name="txt_num"
        {...style.result}
        fontSize={44}
        align="left"
        position={[258, 350]}
        size={[260, 64]}
      />
      <Text
        text="挑战关卡累计钻石，装满后可以购买"
        {...style.body}
        align="center"
        position={[34, 424]}
        size={[520, 34]}
        autoSize="shrink"
      />
      <Instance name="bar_progress" is="GobletBar" position={[94, 474]} touchable={false} />
      <Instance name="btn_pay" is="PayButton" position={[164, 552]} />
      <Instance name="btn_payDouyin" is="PayButton" position={[164, 552]} visible={false} />
    </Component>
  </Package>
);
