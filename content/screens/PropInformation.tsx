// Tooltip with the attributes of an object on the screen.

import { Component, Image, Instance, Package, Text } from '#screen/elements';
import { OUTLINE_COLOR, svgImage } from '../art/svg';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const WIDTH = 260;
const bubbleTip = svgImage(
  30,
  18,
  `<path d="M2 0 H28 L15 16Z" fill="#2a2261" stroke="${OUTLINE_COLOR}" stroke-width="3"/>`,
);

export default (
  <Package name="PropInformation" id="kz8e9ul2">
    <Component name="PropComp" id="hkl51" size={[WIDTH, 60]}>
      <Image
        name="img_background"
        src={hudPanel(16)}
        size={[WIDTH, 48]}
        constraints={[{ to: 'lb', kinds: ['bottomEdge-bottom'] }]}
      />
      <Text
        name="lb"
        {...style.caption}
        align="left"
        valign="top"
        leading={8}
        position={[20, 10]}
        size={[WIDTH - 40, 24]}
        autoSize="height"
      />
      <Image
        name="img_cusp"
        src={bubbleTip}
        position={[WIDTH / 2 - 15, 43]}
        constraints={[{ to: 'lb', kinds: ['top-bottom'] }]}
      />
    </Component>
    <Component name="PropInformationMain" id="hkl50" size={[640, 1136]} blocksTouches={false}>
      <Instance name="comp_prop" is="PropComp" visible={false} />
    </Component>
  </Package>
);
