// Frame of all screens outside of battles: player, feature buttons, and the six main tabs.

import { Component, Group, Image, Instance, Package, StateController } from '#screen/elements';
import { BAR_OVERSCAN, bars, playerBackground } from './lobby/bars';
import { chapters, featureButtons, tile } from './lobby/entries';

export default (
  <Package name="Lobby" id="5jdxvixl">
    {bars}
    {featureButtons}
    {chapters}
    {/* Contains the screen of the selected tab. */}
    <Component name="PageContainer" size={[640, 1136]} blocksTouches={false} />
    <Component name="LobbyMain" id="dsu00" size={[640, 1136]} blocksTouches={false}>
      <StateController name="lobby_ctrl" states={['home', 'other']} />
      <StateController name="pay_ctrl" states={['available', 'unavailable']} />
      <Instance name="panel_container" is="PageContainer" constraints={['width', 'height']} />
      <Image
        name="img_background"
        src={playerBackground}
        position={[-4, -BAR_OVERSCAN]}
        show={{ lobby_ctrl: ['other'] }}
      />
      <Instance name="comp_top" is="LobbyTopComp" />
      <Group name="gp_home" show={{ lobby_ctrl: ['home'] }}>
        <Instance name="comp_left_fun" is="LobbyLeftFunComp" position={[4, 316]} />
        <Instance name="comp_right_fun" is="LobbyFunComp" position={[560, 316]} />
        <Group name="gp_pay" show={{ pay_ctrl: ['available'] }}>
          <Instance name="comp_monthcard" is="LobbyMonthCardComp" position={[4, 110]} />
          <Instance name="comp_permit" is="LobbyPermitComp" position={[560, 110]} />
        </Group>
        <Instance name="comp_top_fun" is="LobbyTopFunComp" position={[390, 0]} scale={0.84} visible={false} />
        <Instance
          name="comp_top_funWX"
          is="LobbyTopFunWXComp"
          position={[390, 0]}
          scale={0.7}
          visible={false}
        />
      </Group>
      <Instance name="comp_copy" is="LobbyCopyComp" position={[60, 110]} visible={false} />
      <Instance
        name="btn_gm"
        is="EntryButton"
        icon={tile('wrench', '调试')}
        position={[4, 700]}
        visible={false}
      />
      <Instance name="comp_bottom" is="LobbyBottomComp" position={[0, 1000]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
