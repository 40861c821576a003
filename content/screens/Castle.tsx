// Castle screen with the player's six buildings.

import { Component, DynamicImage, Image, Instance, List, Package, Text } from '#screen/elements';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const CARD_SIZE = { width: 300, height: 284 };

export default (
  <Package name="Castle" id="3ggl0o3g">
    <Component name="CastleItem" id="xpj014" size={[CARD_SIZE.width, CARD_SIZE.height]} pivot={[0.5, 0.5]}>
      {/* Backgrounds of the house and of the camps. Code shows one of them. */}
      <DynamicImage name="img_bg1" size={[CARD_SIZE.width, CARD_SIZE.height]} fit="fill" />
      <DynamicImage name="img_bg2" size={[CARD_SIZE.width, CARD_SIZE.height]} fit="fill" />
      <DynamicImage name="img_buildings" position={[45, 46]} size={[210, 200]} fit="contain" />
      <DynamicImage name="img_name" position={[18, 8]} size={[264, 46]} fit="contain" />
      <Image name="img_background" src={hudPanel(12)} position={[12, 226]} size={[276, 45]} alpha={0.9} />
      <Text name="txt_lv" {...style.hud} fontSize={23} align="left" position={[28, 227]} size={[90, 38]} />
      <Instance name="comp_power" is="Common/C_PowerNum" position={[148, 230]} touchable={false} />
      <NotificationBadge corner={[CARD_SIZE.width - 4, 8]} />
    </Component>

    <Component name="CastleMain" id="xpj00" size={[640, 1136]}>
      <DynamicImage
        name="img_bg"
        size={[640, 1136]}
        fit="cover"
        constraints={['width', 'height']}
        placeholder="#a6d98a"
        touchable={false}
      />
      <List
        name="list_castle"
        item="CastleItem"
        layout="flowRow"
        perLine={2}
        gap={[8, 8]}
        scroll="vertical"
        valign="middle"
        padding={[0, 0, 8, 12]}
        position={[16, 104]}
        size={[620, 908]}
        constraints="height"
      />
    </Component>
  </Package>
);
