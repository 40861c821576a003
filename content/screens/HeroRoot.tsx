// Container for the hero pages. With only one page, the tab is hidden.

import { Component, Image, Instance, List, Package } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { TabButton } from '../uiKit/buttons';
import { NotificationBadge } from './common/components';

export default (
  <Package name="HeroRoot" id="4zpcxruq">
    <TabButton name="HeroBtn" id="hsm34" width={140}>
      <Image name="lock" src={icon('locked', 32)} position={[104, 12]} visible={false} />
      <NotificationBadge corner={[140, 4]} />
    </TabButton>
    <Component name="PageContainer" size={[640, 1136]} blocksTouches={false} />
    <Component name="HeroRootMain" id="hsm30" size={[640, 1136]} blocksTouches={false}>
      <Instance name="panel_container" is="PageContainer" constraints={['width', 'height']} />
      <List name="list" item="HeroBtn" layout="row" position={[10, 102]} size={[620, 58]} visible={false} />
    </Component>
  </Package>
);
