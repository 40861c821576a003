// Stamina received from friends.

import { Component, Image, Instance, Package, StateController, Text } from '#screen/elements';
import { icon, tag } from '../uiKit/badges';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { PLAYER_CELL_SIZE, PlayerList, playerCell } from './social/players';

export default (
  <Package name="FriendPhysical" id="o96td6d8">
    {/* Friend who has sent stamina. */}
    <Component name="FriendPhysicalCell" id="75233" size={PLAYER_CELL_SIZE}>
      <StateController name="btnCtrl" states={['claimable', 'claimed']} />
      {playerCell}
      <Image name="img_stamina" src={icon('high-voltage', 40)} position={[262, 56]} />
      <Text name="txt_count" {...style.hud} align="left" position={[302, 60]} size={[60, 34]} />
      <Instance
        name="btn_get"
        is="Common/C_ButtonP8"
        title="领取"
        position={[368, 28]}
        show={{ btnCtrl: ['claimable'] }}
      />
      <Image
        name="img_claimed"
        src={tag('已领取', 'confirm', 21)}
        position={[392, 38]}
        show={{ btnCtrl: ['claimed'] }}
      />
    </Component>
    <Component name="FriendPhysicalMain" id="75230" size={[588, 820]}>
      <StateController name="c1" states={['filled', 'empty']} />
      <PopupPanel name="comp_panelBg2" title="好友体力" size={[588, 820]} constraints="height" />
      <PlayerList
        name="list_friend"
        item="FriendPhysicalCell"
        position={[28, 50]}
        height={620}
        controller="c1"
        emptyIcon="high-voltage"
        emptyText="还没有好友送来体力"
      />
      <Text
        name="txt_give"
        {...style.bodySecondary}
        align="center"
        position={[94, 676]}
        size={[400, 28]}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_get"
        is="Common/C_ButtonP1"
        title="一键领取"
        position={[194, 710]}
        constraints="bottom-bottom"
      />
    </Component>
  </Package>
);
