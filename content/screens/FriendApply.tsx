// Friend requests.

import { Component, Instance, Package, StateController, Text } from '#screen/elements';
import { SquareButton } from '../uiKit/buttons';
import { PopupPanel } from '../uiKit/components';
import { style } from '../uiKit/text';
import { PLAYER_CELL_SIZE, PlayerList, playerCell } from './social/players';

export default (
  <Package name="FriendApply" id="ttonuy6w">
    <SquareButton name="AcceptButton" kind="confirm" size={62} iconName="thumbs-up" />
    <SquareButton name="RefuseButton" kind="danger" size={62} symbol="cross" />
    <Component name="FriendApplyCell" id="gks71" size={PLAYER_CELL_SIZE}>
      {playerCell}
      <Instance name="btn_remove" is="RefuseButton" position={[360, 24]} />
      <Instance name="btn_add" is="AcceptButton" position={[434, 24]} />
    </Component>
    <Component name="FriendApplyMain" id="gks70" size={[588, 820]}>
      <StateController name="c1" states={['filled', 'empty']} />
      <PopupPanel name="comp_panelBg2" title="好友申请" size={[588, 820]} constraints="height" />
      <PlayerList
        name="list_apply"
        item="FriendApplyCell"
        position={[28, 50]}
        height={620}
        controller="c1"
        emptyIcon="open-mailbox-with-lowered-flag"
        emptyText="暂时没有新的申请"
      />
      <Text
        name="txt_count"
        {...style.bodySecondary}
        align="center"
        position={[94, 676]}
        size={[400, 28]}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_allNO"
        is="Common/C_ButtonP2"
        title="全部拒绝"
        position={[64, 710]}
        constraints="bottom-bottom"
      />
      <Instance
        name="btn_allOK"
        is="Common/C_ButtonP1"
        title="全部同意"
        position={[324, 710]}
        constraints="bottom-bottom"
      />
    </Component>
  </Package>
);
