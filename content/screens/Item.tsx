// Toast message. Its background adapts to the width of the text.

import { Component, Image, Package, Text } from '#screen/elements';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

const WIDTH = 400;

export default (
  <Package name="Item" id="qs05btra">
    <Component name="FloatTipsItem" id="r98t0" size={[WIDTH, 54]} pivot={[0.5, 0.5]} blocksTouches={false}>
      <Image
        name="img_background"
        src={hudPanel(20)}
        position={[WIDTH / 2 - 36, 0]}
        size={[72, 57]}
        touchable={false}
        constraints={[{ to: 'txt_des', kinds: ['leftEdge-left', 'rightEdge-right'] }]}
      />
      <Text
        name="txt_des"
        {...style.name}
        fontSize={23}
        align="center"
        position={[WIDTH / 2, 12]}
        size={[0, 28]}
        singleLine
        autoSize="both"
        constraints="center-center"
      />
    </Component>
  </Package>
);
