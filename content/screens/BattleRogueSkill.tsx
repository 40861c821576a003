// All battle cards of a career.

import { Component, Controller, Image, Instance, List, Package, Text } from '#screen/elements';
import { CARD_SHADE, cardShade, icon } from '../uiKit/badges';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

export default (
  <Package name="BattleRogueSkill" id="kjw14ruo">
    <Component name="BattleRogueSkillItem" id="9cam3" size={[216, 398]} button={{ pressValue: 0.97 }}>
      {/* Whether the card is unlocked, and has an unclaimed reward. */}
      <Controller name="ctrl" pages={['locked', 'open', 'reward']} />
      <Instance name="sp_item" is="BattleUI/BattleRoguelikeItem" at={[9, 14]} touchable={false} />
      <Image
        name="img_overlay"
        src={cardShade()}
        alpha={0.88}
        at={[9 + CARD_SHADE.x, 14 + CARD_SHADE.y]}
        show={{ ctrl: ['locked'] }}
      />
      <Image
        name="img_background"
        src={hudPanel(12)}
        at={[12, 238]}
        size={[192, 63]}
        show={{ ctrl: ['locked'] }}
      />
      <Image name="img_lock" src={icon('locked', 80)} at={[68, 66]} show={{ ctrl: ['locked'] }} />
      <Text
        name="txt_lock"
        {...style.caption}
        at={[16, 240]}
        size={[184, 56]}
        autoSize="shrink"
        show={{ ctrl: ['locked'] }}
      />
      <NotificationBadge corner={[208, 18]} />
    </Component>

    <Component name="BattleRogueSkillMain" id="9cam0" size={[588, 900]}>
      <PopupPanel size={[588, 900]} />
      <InsetPanel at={[30, 50]} size={[528, 810]} />
      <List
        name="list"
        item="BattleRogueSkillItem"
        layout="flowRow"
        perLine={2}
        gap={[28, 0]}
        scroll="vertical"
        at={[64, 56]}
        size={[460, 796]}
      />
    </Component>
  </Package>
);
