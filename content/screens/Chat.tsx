// Chat within a server, across servers and with friends, and system messages.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Input,
  Instance,
  List,
  Package,
  RichText,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { getMaxLength } from '../../src/protocol/messages';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { icon, tag } from '../uiKit/badges';
import { tabBackground } from '../uiKit/buttonImages';
import { SquareButton } from '../uiKit/buttons';
import { InsetPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';

const WIDTH = 624;
const HEIGHT = 960;
const LINE_WIDTH = 552;
/** Top left corner of the messages. */
const MESSAGES_LEFT = 36;
const MESSAGES_TOP = 118;
const MESSAGES_HEIGHT = 700;
const PLAYER_LIST_WIDTH = 112;
/** Width of the messages next to the list of players. */
const PRIVATE_CHAT_WIDTH = LINE_WIDTH - PLAYER_LIST_WIDTH - 4;
const INPUT_Y = MESSAGES_TOP + MESSAGES_HEIGHT + 12;

const bubble = (top: string, bottom: string) =>
  svgImage(
    52,
    52,
    draw((defs) => {
      const outline = `<rect x="0" y="0" width="52" height="52" rx="17" fill="${OUTLINE_COLOR}" />`;
      const surface = `<rect x="3" y="3" width="46" height="46" rx="14" fill="${defs.gradient(top, bottom)}" />`;
      return outline + surface;
    }),
    { nineSlice: [20, 20, 20, 20] },
  );

const items = [
  /** Message of a player: a text in a bubble, or a large emoji. */
  <Component name="PlayerChatItemSkin" id="buu4p" size={[LINE_WIDTH, 100]} blocksTouches={false}>
    <StateController name="ctrl" states={['other', 'own']} />
    <Instance name="sp_roleHead" is="Common/C_HeadFrameComp" position={[12, 4]} />
    <Text
      name="lbl_name"
      {...style.bodySecondary}
      weight={700}
      valign="middle"
      position={[112, 0]}
      size={[300, 28]}
      autoSize="shrink"
    />
    <Group name="gp_cont">
      <Image
        name="img_bg"
        src={bubble('#ffffff', '#fff1d6')}
        position={[112, 30]}
        size={[200, 52]}
        stateChanges={{ ctrl: { own: { icon: bubble('#e6ffc4', '#b4ec7c') } } }}
      />
      <Text name="txt_content" {...style.body} leading={6} position={[130, 43]} />
    </Group>
    <Instance name="img_emoji" is="EmotionItemSkin" position={[116, 30]} touchable={false} />
  </Component>,

  /** System message. */
  <Component name="SysChatItemSkin" id="nghhs" size={[LINE_WIDTH, 60]} blocksTouches={false}>
    <Group name="gp_content">
      <Image name="img_bg" src={lightPanel()} size={[LINE_WIDTH, 60]} />
      <Image name="img_sys" src={tag('系统', 'danger', 19)} position={[10, 12]} />
      <Image name="img_union" src={tag('联盟', 'secondary', 19)} position={[10, 12]} />
      <RichText
        name="txt_content"
        {...style.body}
        leading={6}
        position={[80, 15]}
        size={[LINE_WIDTH - 96, 30]}
        autoSize="height"
      />
    </Group>
  </Component>,

  <Component name="ChatTimeItemSkin" id="buu4r" size={[LINE_WIDTH, 26]} blocksTouches={false}>
    <Text
      name="txt_time"
      {...style.bodySecondary}
      align="center"
      size={[LINE_WIDTH, 26]}
      constraints="width"
    />
  </Component>,

  /** Friend in the list of private chats. */
  <Component name="PrivateChatItemSkin" id="nghht" size={[PLAYER_LIST_WIDTH, 122]}>
    <StateController name="ctrl" states={['unselected', 'selected']} />
    <Image
      name="img_base"
      src={lightPanel()}
      size={[PLAYER_LIST_WIDTH, 118]}
      show={{ ctrl: ['unselected'] }}
    />
    <Image
      name="img_base2"
      src={bubble('#ffe98a', '#ffc04a')}
      size={[PLAYER_LIST_WIDTH, 116]}
      show={{ ctrl: ['selected'] }}
    />
    <Group name="gp_show">
      <Instance
        name="sp_roleHead"
        is="Common/C_HeadFrameComp"
        position={[20, 9]}
        scale={0.88}
        touchable={false}
      />
      <Text
        name="lbl_name"
        {...style.bodySecondary}
        weight={700}
        color={color.text}
        align="center"
        valign="middle"
        position={[4, 84]}
        size={[PLAYER_LIST_WIDTH - 8, 28]}
        autoSize="shrink"
      />
    </Group>
    {/* These four elements are unused so far. */}
    <Text name="lbl_des" {...style.bodySecondary} size={[1, 1]} visible={false} />
    <Text name="txt_offlineTime" {...style.bodySecondary} size={[1, 1]} visible={false} />
    <Instance name="btn_chat" is="EmojiButton" visible={false} />
    <Instance name="btn_delete" is="DeleteButton" visible={false} />
    <NotificationBadge name="img_red" corner={[PLAYER_LIST_WIDTH - 2, 6]} />
  </Component>,
];

const emojiPanel = [
  <Component name="EmotionItemSkin" id="buu4n" size={[85, 85]}>
    <DynamicImage name="emoji" size={[85, 85]} fit="contain" />
  </Component>,
  <Component name="EmojiChatTypeItemSkin" id="buu4q" size={[64, 64]}>
    <DynamicImage name="img_icon" size={[64, 64]} fit="contain" />
    <Image name="img_locked" src={icon('locked', 30)} position={[34, 34]} visible={false} />
  </Component>,
  /** Emoji panel above the input. */
  <Component name="EmojiChatItemSkin" id="buu4l" size={[572, 300]}>
    <Image name="img_panel" src={lightPanel()} size={[572, 300]} />
    <List name="gp_type" item="EmojiChatTypeItemSkin" layout="row" position={[12, 8]} size={[548, 1]} />
    <List
      name="gp_list"
      item="EmotionItemSkin"
      layout="flowRow"
      perLine={6}
      gap={[6, 6]}
      scroll="vertical"
      position={[16, 12]}
      size={[544, 276]}
    />
  </Component>,
];

export default (
  <Package name="Chat" id="6peh87mo">
    <SquareButton name="EmojiButton" kind="primary" size={64} iconName="grinning-face" />
    <SquareButton name="DeleteButton" kind="danger" size={42} iconName="wastebasket" />
    <Component
      name="ChatChannelButton"
      id="hcapk"
      size={[134, 58]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <Image
        name="img_up"
        src={tabBackground('normal')}
        position={[0, 8]}
        size={[134, 50]}
        show={{ button: ['up'] }}
      />
      <Image name="img_down" src={tabBackground('selected')} size={[134, 58]} show={{ button: ['down'] }} />
      <Text name="txt_name" {...style.tab} position={[6, 4]} size={[122, 52]} />
      <NotificationBadge corner={[132, 6]} />
    </Component>
    <Component name="ScrollPanel" size={[LINE_WIDTH, MESSAGES_HEIGHT]} scroll="vertical" />
    <Component name="EmptyChat" size={[LINE_WIDTH, 170]}>
      <Image name="img_balloon" src={icon('speech-balloon', 120)} position={[(LINE_WIDTH - 120) / 2, 0]} />
      <Text
        name="txt_empty"
        {...style.body}
        align="center"
        valign="middle"
        position={[0, 126]}
        size={[LINE_WIDTH, 40]}
      />
    </Component>
    {/* Invisible area that closes the emoji panel when tapped. */}
    <Component name="DismissArea" size={[640, 1136]}>
      <Shape shape="rect" color="#180e38" alpha={0.01} size={[640, 1136]} />
    </Component>
    {items}
    {emojiPanel}

    <Component name="ChatMain" id="hcap0" size={[WIDTH, HEIGHT]}>
      <StateController name="showEmojiPanel" states={['hidden', 'shown']} />
      <PopupPanel title="聊天" size={[WIDTH, HEIGHT]} />
      <List
        name="gp_channel"
        item="ChatChannelButton"
        layout="row"
        gap={[6, 0]}
        selection="single"
        position={[MESSAGES_LEFT - 1, 50]}
        size={[554, 60]}
      />
      <InsetPanel
        name="sp_bg"
        position={[MESSAGES_LEFT - 10, MESSAGES_TOP - 6]}
        size={[LINE_WIDTH + 20, MESSAGES_HEIGHT + 12]}
      />
      <Instance
        name="gp_show"
        is="ScrollPanel"
        position={[MESSAGES_LEFT, MESSAGES_TOP]}
        size={[LINE_WIDTH, MESSAGES_HEIGHT]}
      />

      {/* Private chats have a list of friends on the left, and a name above the messages. */}
      <Group name="gp_private">
        <Image
          name="p_di"
          src={lightPanel()}
          position={[MESSAGES_LEFT + PLAYER_LIST_WIDTH + 8, MESSAGES_TOP]}
          size={[LINE_WIDTH - PLAYER_LIST_WIDTH - 8, 50]}
        />
        <Shape
          name="p_line"
          shape="rect"
          color="#d9b27c"
          position={[MESSAGES_LEFT + PLAYER_LIST_WIDTH + 2, MESSAGES_TOP]}
          size={[2, MESSAGES_HEIGHT]}
        />
        <Text
          name="lbl_chatname"
          {...style.attribute}
          position={[MESSAGES_LEFT + PLAYER_LIST_WIDTH + 24, MESSAGES_TOP + 2]}
          size={[340, 42]}
          autoSize="shrink"
        />
        <Instance
          name="btn_delMsg"
          is="DeleteButton"
          position={[MESSAGES_LEFT + LINE_WIDTH - 48, MESSAGES_TOP + 2]}
        />
      </Group>
      <Instance
        name="gp_friendList"
        is="ScrollPanel"
        position={[MESSAGES_LEFT, MESSAGES_TOP]}
        size={[PLAYER_LIST_WIDTH, MESSAGES_HEIGHT]}
      />
      <Instance
        name="gp_friendCon"
        is="ScrollPanel"
        position={[MESSAGES_LEFT + LINE_WIDTH - PRIVATE_CHAT_WIDTH, MESSAGES_TOP + 56]}
        size={[PRIVATE_CHAT_WIDTH, MESSAGES_HEIGHT - 56]}
      />
      <Instance name="img_noMsg" is="EmptyChat" position={[MESSAGES_LEFT, 350]} touchable={false} />

      {/* Replaces the input in channels in which players can't write. */}
      <Group name="gp_notalk" visible={false}>
        <Text
          name="txt_notalk"
          text="这里只有王国的消息"
          {...style.body}
          align="center"
          valign="middle"
          position={[MESSAGES_LEFT, INPUT_Y]}
          size={[LINE_WIDTH, 64]}
        />
      </Group>
      <Group name="sp_sendInfo">
        <Instance name="sp_expression" is="EmojiButton" position={[MESSAGES_LEFT - 8, INPUT_Y]} />
        <InsetPanel name="sp_txtarea" position={[MESSAGES_LEFT + 64, INPUT_Y]} size={[346, 64]} />
        <Input
          name="txt_content"
          {...style.body}
          valign="middle"
          position={[MESSAGES_LEFT + 80, INPUT_Y + 2]}
          size={[316, 58]}
          input={{ placeholder: '请输入聊天内容', maxLength: getMaxLength('GenChatSendPublic', 'msg') }}
        />
        <Instance
          name="btn_send"
          is="Common/C_ButtonP1"
          title="发送"
          position={[MESSAGES_LEFT + 420, INPUT_Y]}
          size={[140, 64]}
        />
      </Group>
      <Instance
        name="emojiTouchPanel"
        is="DismissArea"
        position={[-8, -88]}
        show={{ showEmojiPanel: ['shown'] }}
      />
      <Instance
        name="sp_emjoy"
        is="EmojiChatItemSkin"
        position={[26, INPUT_Y - 312]}
        show={{ showEmojiPanel: ['shown'] }}
      />
    </Component>
  </Package>
);
