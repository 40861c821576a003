// Scrolling announcements at the top of the screen.

import { Component, Group, Image, Instance, Package, RichText } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

/** Fits between the buttons at both edges of the lobby. */
const WIDTH = 460;

export default (
  <Package name="Notice" id="uxbmfx1c">
    <Component name="NoticeRollTip" id="s7zs2" size={[WIDTH, 46]} blocksTouches={false}>
      <Image name="img_background" src={hudPanel(20)} size={[WIDTH, 49]} alpha={0.92} />
      <Instance name="com_notice" is="NoticeTextArea" position={[56, 3]} />
      <Image name="img_horn" src={icon('megaphone', 50)} position={[4, -5]} />
    </Component>
    <Component
      name="NoticeTextArea"
      id="s7zs3"
      size={[WIDTH - 68, 38]}
      overflow="hidden"
      blocksTouches={false}
    >
      <Group name="gp_text">
        <RichText
          name="text_notice"
          {...style.caption}
          fontSize={21}
          align="left"
          position={[0, 4]}
          singleLine
          autoSize="both"
        />
      </Group>
    </Component>
  </Package>
);
