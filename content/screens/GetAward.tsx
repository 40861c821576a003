// What the player has just got.

import { Component, Image, List, Loader, Package, Text, Transition } from '#screen/elements';
import { rays } from '../art/light';
import { Ribbon } from '../kit/parts';
import { style } from '../kit/text';
import { FigurePlace } from './common/parts';

export default (
  <Package name="GetAward">
    <Component name="GetAwardMain" size={[640, 560]} opaque={false}>
      <Image name="img_light" src={rays()} at={[-80, -280]} pivot={[0.5, 0.5]} />
      <Loader name="img_bg" at={[0, 150]} size={[640, 300]} fit="fill" />
      <FigurePlace name="gp_ani" at={[320, 110]} />
      {Ribbon({ text: '恭喜获得', at: [130, 78], width: 380, height: 80, color: 'gold', name: 'img_title' })}
      <List
        name="list_reward"
        item="Common/C_ItemB"
        layout="flowRow"
        perLine={5}
        gap={[20, 10]}
        align="center"
        valign="middle"
        overflow="scroll"
        scroll={{ direction: 'vertical' }}
        at={[30, 192]}
        size={[580, 216]}
        follow={['center-center', 'middle-middle']}
      />
      <Text
        name="txt_close"
        text="点击任意位置继续"
        {...style.label}
        fontSize={22}
        at={[120, 478]}
        size={[400, 32]}
      />
      <Transition
        name="turn"
        auto={{ repeat: -1 }}
        steps={[
          { at: 0, target: 'img_light', prop: 'rotation', from: 0, to: 360, ms: 24000, ease: 'linear' },
        ]}
      />
    </Component>
  </Package>
);
