// Friends, suggested friends and blocked players.

import {
  Component,
  Group,
  Image,
  Input,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { getMaxLength } from '../../src/protocol/messages';
import { tag } from '../uiKit/badges';
import { tabBackground } from '../uiKit/buttonImages';
import { PushButton, SquareButton } from '../uiKit/buttons';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { PLAYER_CELL_SIZE, PLAYER_CELL_WIDTH, PlayerList, playerCell } from './social/players';

/**
 * Shared by the three pages, which lie at the same place in `FriendMain`. At x 28, the width
 * leaves 28 on the right too: 28 + 532 + 28 = 588. The pages start at y 112 and the count line at
 * 848, so page contents should end before 848 - 112 = 736 to stay clear of it. The type keeps this
 * a pair of numbers for `size`, while the add page also reads the width alone for its inset panel.
 */
const PAGE_SIZE: [number, number] = [532, 748];

/**
 * All three lists reuse `FriendInfoCell`, so code must set `typeCtrl` for every cell; `btn_add`
 * and the requested tag also depend on `addCtrl`, and both conditions must hold. `giveCtrl` only
 * grays the stamina button and does not hide it. The tabs are linked to `pageCtrl` by index, so
 * the three labels must keep the order of its states. Their x is 40, 212 and 384, and the badges
 * sit at the right edges of the first two, as 40 + 164 = 204. The search field takes its maximum
 * length from the protocol message, so the two cannot diverge.
 */
export default (
  <Package name="Friend" id="h22islf6">
    <Component
      name="FriendPageButton"
      id="wtjbt"
      size={[164, 58]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <Image
        name="img_up"
        src={tabBackground('normal')}
        position={[0, 8]}
        size={[164, 50]}
        show={{ button: ['up'] }}
      />
      <Image name="img_down" src={tabBackground('selected')} size={[164, 58]} show={{ button: ['down'] }} />
      {/* Labels of the unselected (`name02`) and the selected tab (`name13`). */}
      <Text
        name="name02"
        {...style.tab}
        fontSize={22}
        position={[6, 6]}
        size={[152, 52]}
        show={{ button: ['up'] }}
        touchable={false}
      />
      <Text
        name="name13"
        {...style.tab}
        color={color.white}
        position={[6, 0]}
        size={[152, 56]}
        show={{ button: ['down'] }}
        touchable={false}
      />
    </Component>
    <SquareButton name="ChatButton" kind="secondary" size={62} iconName="speech-balloon" />
    <SquareButton name="SendStaminaButton" kind="confirm" size={62} iconName="high-voltage" />
    <PushButton name="FindButton" kind="secondary" size={[120, 64]} title="查找" />

    {/* Player in one of the three lists. */}
    <Component name="FriendInfoCell" id="wtjbv" size={PLAYER_CELL_SIZE}>
      <StateController name="onlineCtrl" states={['online', 'offline']} />
      <StateController name="typeCtrl" states={['friend', 'suggested', 'blocked']} />
      <StateController name="addCtrl" states={['addable', 'requested']} />
      {/* Stamina can be sent to each friend once a day, and to a limited number of friends. */}
      <StateController name="giveCtrl" states={['available', 'unavailable']} />
      {playerCell}
      <Group name="gp_friend" show={{ typeCtrl: ['friend'] }}>
        <Text
          name="txt_state"
          text="在线"
          {...style.attribute}
          color={color.positive}
          position={[254, 58]}
          size={[104, 34]}
          show={{ onlineCtrl: ['online'] }}
        />
        <Text
          name="txt_offline"
          {...style.bodySecondary}
          valign="middle"
          position={[254, 58]}
          size={[104, 34]}
          autoSize="shrink"
          show={{ onlineCtrl: ['offline'] }}
        />
        <Instance name="btn_chat" is="ChatButton" position={[364, 24]} />
        <Instance
          name="btn_give"
          is="SendStaminaButton"
          position={[434, 24]}
          stateChanges={{ giveCtrl: { unavailable: { grayed: true } } }}
        />
      </Group>
      <Instance
        name="btn_add"
        is="Common/C_ButtonP8"
        title="加好友"
        position={[368, 28]}
        show={{ typeCtrl: ['suggested'], addCtrl: ['addable'] }}
      />
      <Image
        name="img_requested"
        src={tag('已申请', 'off', 21)}
        position={[392, 38]}
        show={{ typeCtrl: ['suggested'], addCtrl: ['requested'] }}
      />
      <Instance
        name="btn_remove"
        is="Common/C_ButtonP9"
        title="移出"
        position={[368, 28]}
        show={{ typeCtrl: ['blocked'] }}
      />
    </Component>

    <Component name="FriendListPage" id="wtjb2" size={PAGE_SIZE} blocksTouches={false}>
      <StateController name="ctrl" states={['filled', 'empty']} />
      <PlayerList
        name="list_friend"
        item="FriendInfoCell"
        height={610}
        controller="ctrl"
        emptyIcon="handshake"
        emptyText="还没有好友，去添加几个吧"
      />
      {/* How often stamina was sent and received today. */}
      <Text name="txt_give" {...style.bodySecondary} align="center" position={[20, 618]} size={[232, 30]} />
      <Text name="txt_get" {...style.bodySecondary} align="center" position={[280, 618]} size={[232, 30]} />
      <Instance name="btn_give" is="Common/C_ButtonP1" title="一键赠送" position={[36, 654]} />
      <Instance name="btn_get" is="Common/C_ButtonP2" title="领取体力" position={[296, 654]} />
    </Component>

    <Component name="FriendAddPage" id="wtjby" size={PAGE_SIZE} blocksTouches={false}>
      <InsetPanel position={[0, 0]} size={[396, 62]} />
      <Input
        name="txt_input"
        {...style.body}
        valign="middle"
        position={[18, 2]}
        size={[360, 56]}
        input={{
          placeholder: '输入玩家名字或ID',
          maxLength: getMaxLength('FriendSearch', 'searchInfoStr'),
        }}
      />
      <Instance name="btn_find" is="FindButton" position={[410, -2]} />
      <InsetPanel position={[0, 76]} size={[PAGE_SIZE[0], 564]} />
      <List
        name="list_player"
        item="FriendInfoCell"
        layout="column"
        gap={[0, 2]}
        scroll="vertical"
        position={[10, 86]}
        size={[PLAYER_CELL_WIDTH, 544]}
      />
      {/* Opens the received friend requests. */}
      <Instance name="btn_addMe" is="Common/C_ButtonP2" title="好友申请" position={[36, 654]} />
      <Instance name="btn_refresh" is="Common/C_ButtonP1" title="换一批" position={[296, 654]} />
    </Component>

    <Component name="FriendBlacklistPage" id="wtjb13" size={PAGE_SIZE} blocksTouches={false}>
      <StateController name="ctrl" states={['filled', 'empty']} />
      <PlayerList
        name="list_black"
        item="FriendInfoCell"
        height={728}
        controller="ctrl"
        emptyIcon="dove"
        emptyText="黑名单是空的"
      />
      {/* Unused so far. */}
      <Instance name="btn_remove" is="Common/C_ButtonP2" position={[166, 654]} visible={false} />
    </Component>

    <Component name="FriendMain" id="wtjb0" size={[588, 920]}>
      <StateController name="pageCtrl" states={['friends', 'add', 'blocked']} />
      <PopupPanel name="comp_panelBg2" title="好友" size={[588, 920]} />
      {['我的好友', '添加好友', '黑名单'].map((text, page) => (
        <Instance
          name={`btn_page${page}`}
          is="FriendPageButton"
          // Both states of the tab have the same label.
          texts={{ name02: text, name13: text }}
          position={[40 + page * 172, 46]}
          stateLink={{ controller: 'pageCtrl', state: page }}
        />
      ))}
      <NotificationBadge name="redPhysical" corner={[204, 48]} />
      <NotificationBadge name="redApply" corner={[376, 48]} />
      <Instance
        name="comp_friends"
        is="FriendListPage"
        position={[28, 112]}
        show={{ pageCtrl: ['friends'] }}
      />
      <Instance name="comp_addFriend" is="FriendAddPage" position={[28, 112]} show={{ pageCtrl: ['add'] }} />
      <Instance
        name="comp_blacklist"
        is="FriendBlacklistPage"
        position={[28, 112]}
        show={{ pageCtrl: ['blocked'] }}
      />
      <Text name="txt_count" {...style.bodySecondary} align="center" position={[94, 848]} size={[400, 28]} />
    </Component>
  </Package>
);
