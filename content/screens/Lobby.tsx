// Frame of all screens outside of battles: player, feature buttons, and the six main tabs.

import { Component, Controller, Group, Image, Instance, Package } from '#screen/elements';
import { BAR_OVERSCAN, bars, playerBackground } from './lobby/bars';
import { chapters, featureButtons, tile } from './lobby/entries';

export default (
  <Package name="Lobby" id="5jdxvixl">
    {bars}
    {featureButtons}
    {chapters}
    {/* Page of the selected tab. */}
    <Component name="PageHolder" size={[640, 1136]} blocksTouches={false} />
    <Component name="LobbyMain" id="dsu00" size={[640, 1136]} blocksTouches={false}>
      <Controller name="lobby_ctrl" pages={['home', 'other']} />
      <Controller name="pay_ctrl" pages={['shop', 'free']} />
      <Instance name="panel_container" is="PageHolder" constraints={['width', 'height']} />
      <Image
        name="img_background"
        src={playerBackground}
        at={[-4, -BAR_OVERSCAN]}
        show={{ lobby_ctrl: ['other'] }}
      />
      <Instance name="comp_top" is="LobbyTopComp" />
      <Group name="gp_home" show={{ lobby_ctrl: ['home'] }}>
        <Instance name="comp_left_fun" is="LobbyLeftFunComp" at={[4, 316]} />
        <Instance name="comp_right_fun" is="LobbyFunComp" at={[560, 316]} />
        <Group name="gp_pay" show={{ pay_ctrl: ['shop'] }}>
          <Instance name="comp_monthcard" is="LobbyMonthCardComp" at={[4, 110]} />
          <Instance name="comp_permit" is="LobbyPermitComp" at={[560, 110]} />
        </Group>
        <Instance name="comp_top_fun" is="LobbyTopFunComp" at={[400, 0]} scale={0.6} visible={false} />
        <Instance name="comp_top_funWX" is="LobbyTopFunWXComp" at={[400, 0]} scale={0.6} visible={false} />
      </Group>
      <Instance name="comp_copy" is="LobbyCopyComp" at={[60, 110]} visible={false} />
      <Instance name="btn_gm" is="EntryButton" icon={tile('wrench', '调试')} at={[4, 700]} visible={false} />
      <Instance name="comp_bottom" is="LobbyBottomComp" at={[0, 1000]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
