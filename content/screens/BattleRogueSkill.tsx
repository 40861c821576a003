// All battle cards of a career.

import { Component, Image, Instance, List, Package, StateController, Text } from '#screen/elements';
import { CARD_OVERLAY, cardOverlay, icon } from '../uiKit/badges';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const CARD_POSITION = { x: 9, y: 14 };

export default (
  <Package name="BattleRogueSkill" id="kjw14ruo">
    <Component name="BattleRogueSkillItem" id="9cam3" size={[216, 398]} button={{ pressEffectValue: 0.97 }}>
      {/* Whether the card is unlocked, and has an unclaimed reward. */}
      <StateController name="ctrl" states={['locked', 'unlocked', 'reward']} />
      <Instance
        name="sp_item"
        is="BattleUI/BattleRoguelikeItem"
        position={[CARD_POSITION.x, CARD_POSITION.y]}
        touchable={false}
      />
      <Image
        name="img_overlay"
        src={cardOverlay()}
        alpha={0.88}
        position={[CARD_POSITION.x + CARD_OVERLAY.x, CARD_POSITION.y + CARD_OVERLAY.y]}
        show={{ ctrl: ['locked'] }}
      />
      <Image
        name="img_background"
        src={hudPanel(12)}
        position={[12, 238]}
        size={[192, 63]}
        show={{ ctrl: ['locked'] }}
      />
      <Image name="img_lock" src={icon('locked', 80)} position={[68, 66]} show={{ ctrl: ['locked'] }} />
      <Text
        name="txt_lock"
        {...style.caption}
        position={[16, 240]}
        size={[184, 56]}
        autoSize="shrink"
        show={{ ctrl: ['locked'] }}
      />
      <NotificationBadge corner={[208, 18]} />
    </Component>

    <Component name="BattleRogueSkillMain" id="9cam0" size={[588, 900]}>
      <PopupPanel size={[588, 900]} />
      <InsetPanel position={[30, 50]} size={[528, 810]} />
      <List
        name="list"
        item="BattleRogueSkillItem"
        layout="flowRow"
        perLine={2}
        gap={[28, 0]}
        scroll="vertical"
        position={[64, 56]}
        size={[476, 796]}
      />
    </Component>
  </Package>
);
