// Tooltip over a button that previews rewards.

import { Component, Image, Instance, List, Package } from '#screen/elements';
import { OUTLINE_COLOR, svgImage } from '../art/svg';
import { hudPanel } from '../uiKit/panels';

const HEIGHT = 98;
const bubbleTip = svgImage(
  30,
  22,
  `<path d="M-13 -10 H13 L0 9Z" fill="#2a2469" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
    <path d="M-13 -12 H13 V-7 H-13Z" fill="#2a2469"/>`,
  { topLeft: [-15, -11] },
);

export default (
  <Package name="PreviewAward" id="ag13ia9a">
    <Component name="PreviewAwardItem" id="zb975" size={[70, 70]} blocksTouches={false}>
      <Instance name="comp_itemB" is="Common/C_ItemB" scale={0.7} />
    </Component>
    <Component name="PreviewAwardComp" id="zb970" size={[266, HEIGHT]}>
      <Image name="img_background" src={hudPanel()} size={[266, HEIGHT]} constraints={['width', 'height']} />
      <List
        name="list_award"
        item="PreviewAwardItem"
        layout="row"
        gap={[10, 0]}
        position={[18, 13]}
        size={[230, 70]}
        constraints="width"
      />
    </Component>
    <Component name="PreviewAwardMain" id="zb974" size={[640, 1136]} blocksTouches={false}>
      <Image name="img_cusp" src={bubbleTip} pivot={[0.5, 0]} anchor touchable={false} />
      <Instance name="comp_award" is="PreviewAwardComp" />
    </Component>
  </Package>
);
