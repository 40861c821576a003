// Shared buttons. Gold is the primary action, one per screen. Blue is for other actions, red for leaving and
// deleting, green for purchases with money, violet for rewarded ads.

import { Component, DynamicImage, Image, Instance, StateController, Text } from '#screen/elements';
import { adIcon, icon, notificationBadge } from '../../uiKit/badges';
import {
  BUTTON_SHADOW_HEIGHT,
  buttonBackground,
  checkboxImage,
  tabBackground,
} from '../../uiKit/buttonImages';
import { AdButton, Checkbox, PushButton, SquareButton, TabButton } from '../../uiKit/buttons';
import { style } from '../../uiKit/text';
import { NotificationBadge } from './components';

export const buttons = [
  <PushButton name="C_ButtonP1" id="k58gx4c" kind="primary" size={[200, 64]} title="确定">
    <NotificationBadge corner={[200, 0]} />
  </PushButton>,
  <PushButton name="C_ButtonP2" id="k58gx4e" kind="secondary" size={[200, 64]} title="取消">
    <NotificationBadge corner={[200, 0]} />
  </PushButton>,
  <PushButton name="C_ButtonP3" id="k58gx4k" kind="danger" size={[200, 64]} title="退出">
    <NotificationBadge corner={[200, 0]} />
  </PushButton>,
  /** `payment` selects the colours by how the player pays, `kind` selects them directly. */
  <PushButton name="C_ButtonP4" id="k58gx4l" payment="free" size={[200, 64]} title="领取">
    <NotificationBadge corner={[200, 0]} />
  </PushButton>,
  /** Large button at the bottom of a screen. */
  <PushButton
    name="C_ButtonP0"
    id="f6lkx2p"
    kind="primary"
    size={[304, 84]}
    title="开始"
    imageName="img_btn"
    hasShine
  >
    <NotificationBadge corner={[304, 0]} />
  </PushButton>,
  /** Small buttons for cards and rows. */
  <PushButton name="C_ButtonP8" id="igrex6n" kind="primary" size={[130, 52]} title="前往">
    <NotificationBadge corner={[130, 0]} />
  </PushButton>,
  <PushButton name="C_ButtonP9" id="oc8mx7g" kind="secondary" size={[130, 52]} title="查看">
    <NotificationBadge corner={[130, 0]} />
  </PushButton>,
  <AdButton name="C_ButtonP10" id="oc8mx7i" size={[210, 64]} title="领取">
    <NotificationBadge corner={[210, 0]} />
  </AdButton>,
  /** Button with a price: the currency icon precedes the amount. */
  <PushButton
    name="C_ButtonP11"
    id="wtjbxb4"
    payment="goods"
    size={[170, 64]}
    title="100"
    imageName="img"
    indent={34}
  >
    <DynamicImage name="icon" position={[20, 10]} size={[40, 40]} fit="contain" />
    <NotificationBadge name="comp_red" corner={[170, 0]} />
  </PushButton>,
  <PushButton name="C_ButtonPay" id="sw3gx7n" payment="money" size={[200, 64]} title="￥6" imageName="img">
    <NotificationBadge name="comp_red" corner={[200, 0]} />
    <Instance
      name="comp_sale"
      is="C_SaleComp"
      position={[-18, -22]}
      scale={0.8}
      visible={false}
      touchable={false}
    />
  </PushButton>,

  <TabButton name="C_ButtonP5" id="n0zgx68" />,
  /** Career tab, with a larger icon while it is selected. */
  <Component name="C_Tab1" id="k58gx3e" size={[94, 64]} button={{ mode: 'radio', pressEffect: 'none' }}>
    <StateController name="button" states={['up', 'down']} />
    <Image
      name="img_up"
      src={tabBackground('normal')}
      position={[0, 10]}
      size={[94, 54]}
      show={{ button: ['up'] }}
    />
    <Image name="img_down" src={tabBackground('selected')} size={[94, 64]} show={{ button: ['down'] }} />
    <DynamicImage
      name="icon"
      position={[27, 9]}
      size={[40, 40]}
      fit="contain"
      stateChanges={{ button: { down: { position: [23, -2], size: [48, 48] } } }}
    />
    <Text
      name="title"
      {...style.label}
      fontSize={20}
      position={[2, 38]}
      size={[90, 26]}
      stateChanges={{ button: { down: { position: [2, 36] } } }}
    />
    <NotificationBadge corner={[94, 4]} />
  </Component>,

  /** Image button without a background. */
  <Component name="C_ButtonImage" id="g7rl1u" size={[80, 80]} button>
    <DynamicImage name="icon" size={[80, 80]} fit="contain" constraints={['width', 'height']} />
    <NotificationBadge corner={[80, 0]} />
  </Component>,
  /** Button with an icon, and a name as image or text. */
  <Component name="C_ButtonBase" id="dsu029" size={[76, 84]} button>
    <Image
      name="img_button"
      src={buttonBackground('secondary', 52)}
      position={[8, 0]}
      size={[60, 60 + BUTTON_SHADOW_HEIGHT]}
    />
    <DynamicImage name="icon" position={[14, 4]} size={[48, 48]} fit="contain" />
    <DynamicImage name="imgName" position={[0, 50]} size={[76, 28]} fit="contain" />
    <Text name="title" {...style.label} position={[-12, 46]} size={[100, 32]} />
    <NotificationBadge corner={[68, 0]} />
  </Component>,
  <Component
    name="C_ButtonRadio"
    id="w6lsx2e"
    size={[150, 44]}
    button={{ mode: 'radio', pressEffect: 'none' }}
  >
    <StateController name="button" states={['up', 'down']} />
    <Image name="img_box" src={checkboxImage('empty')} position={[2, 5]} />
    <Image name="icon_select" src={checkboxImage('checked')} position={[2, 5]} show={{ button: ['down'] }} />
    <Text name="title" {...style.attribute} position={[46, 0]} size={[104, 42]} />
  </Component>,

  <SquareButton name="ButtonClose" kind="danger" symbol="cross" />,
  <SquareButton name="ButtonLeft" kind="primary" symbol="left" />,
  <SquareButton name="ButtonRight" kind="primary" symbol="right" />,
  <SquareButton name="ButtonPlus" kind="secondary" size={48} symbol="plus" />,
  <SquareButton name="ButtonMinus" kind="secondary" size={48} symbol="minus" />,
  <SquareButton name="ButtonPlusSmall" kind="confirm" size={30} symbol="plus" />,
  <SquareButton name="ButtonHelp" kind="secondary" size={48} symbol="help" />,
  <Checkbox name="CheckBox" />,
  /** Check box with a label. */
  <Component name="C_CheckBox3" id="kwd2x8d" size={[200, 34]}>
    <Instance name="btn" is="CheckBox" />
    <Text
      name="title"
      {...style.bodySecondary}
      weight={700}
      valign="middle"
      singleLine
      position={[44, 0]}
      size={[156, 34]}
    />
  </Component>,
  /** Icon on buttons for rewarded ads, with a state for players who own the card that replaces them. */
  <Component name="C_AdIcon" size={[32, 26]} blocksTouches={false}>
    <StateController name="c1" states={['ad', 'card']} />
    <Image name="img_ad" src={adIcon()} show={{ c1: ['ad'] }} />
    <Image
      name="img_card"
      src={icon('identification-card', 36)}
      position={[-2, -7]}
      show={{ c1: ['card'] }}
    />
  </Component>,
  <Component name="C_RedPoint" id="dsu0h" size={[30, 30]} blocksTouches={false}>
    <Image name="img_red" src={notificationBadge()} />
  </Component>,
];
