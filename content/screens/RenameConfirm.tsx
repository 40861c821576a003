// Renames the player or a team.

import { Component, Image, Input, Instance, Package } from '#screen/elements';
import { getMaxLength } from '../../src/protocol/messages';
import { PopupPanel } from '../uiKit/components';
import { insetPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';

export default (
  <Package name="RenameConfirm" id="d9b6buzq">
    <Component name="RenameConfirmMain" id="urml0" size={[520, 320]}>
      <PopupPanel title="改名" size={[520, 320]} />
      <Image name="img_inset" src={insetPanel()} position={[60, 72]} size={[400, 62]} />
      <Input
        name="txt_input"
        {...style.heading}
        align="center"
        position={[76, 74]}
        size={[368, 58]}
        input={{ placeholder: '请输入新的名字', maxLength: getMaxLength('SetNickname', 'nickname') }}
      />
      <Instance name="sp_check" is="Common/C_CostComp" position={[160, 150]} />
      <Instance name="btn_confirm" is="Common/C_ButtonP1" position={[160, 212]} />
    </Component>
  </Package>
);
