// Settings: sound, announcements, gift codes and agreements.

import { Component, Image, Input, Instance, Package, StateController, Text } from '#screen/elements';
import { getMaxLength } from '../../src/protocol/messages';
import { icon } from '../uiKit/badges';
import { BUTTON_SHADOW_HEIGHT, buttonBackground } from '../uiKit/buttonImages';
import { Heading, InsetPanel, PopupPanel } from '../uiKit/components';
import { BUTTON_COLORS } from '../uiKit/palette';
import { style } from '../uiKit/text';

const WIDTH = 588;

export default (
  <Package name="Setting" id="ylcwcwex">
    {/* Grey while the setting is off. `img_name` is the label. */}
    <Component name="SttingButton" id="uerhk" size={[240, 84]} button>
      <StateController name="state" states={['on', 'off']} />
      <Image
        name="img_button"
        src={buttonBackground('secondary', 84)}
        size={[240, 84 + BUTTON_SHADOW_HEIGHT]}
      />
      <Image
        name="img_close"
        src={buttonBackground('off', 84)}
        size={[240, 84 + BUTTON_SHADOW_HEIGHT]}
        show={{ state: ['off'] }}
      />
      <Text
        name="img_name"
        {...style.button('secondary', 84)}
        fontSize={30}
        position={[84, -2]}
        size={[140, 80]}
        stateChanges={{ state: { off: { outline: BUTTON_COLORS.off.outline } } }}
      />
    </Component>

    <Component name="SettingMain" id="uerh0" size={[WIDTH, 580]}>
      {/* State of the platform. Both states look the same so far. */}
      <StateController name="platform" states={['default', 'orvaH5']} />
      <PopupPanel name="comp_bg" title="设置" size={[WIDTH, 580]} />
      <Instance name="btn_muisc" is="SttingButton" texts={{ img_name: '音乐' }} position={[42, 62]} />
      <Instance name="btn_sound" is="SttingButton" texts={{ img_name: '音效' }} position={[306, 62]} />
      <Image name="img_music" src={icon('trumpet', 52)} position={[64, 74]} touchable={false} />
      <Image name="img_sound" src={icon('speaker-high-volume', 52)} position={[328, 74]} touchable={false} />
      <Heading text="兑换码" position={[34, 172]} width={520} />
      <InsetPanel position={[42, 214]} size={[334, 64]} />
      <Input
        name="txt_input"
        {...style.body}
        valign="middle"
        position={[60, 216]}
        size={[300, 58]}
        input={{
          placeholder: '请输入兑换码',
          maxLength: getMaxLength('GenUserUseExchangeCode', 'code'),
        }}
      />
      <Instance
        name="btn_affirm"
        is="Common/C_ButtonP1"
        title="兑换"
        position={[388, 212]}
        size={[160, 64]}
      />
      <Heading text="其他" position={[34, 306]} width={520} />
      <Instance name="btn_notice" is="Common/C_ButtonP2" title="公告" position={[194, 352]} />
      <Instance name="btn_user" is="Common/C_ButtonP2" title="用户协议" position={[70, 438]} />
      <Instance name="btn_privacy" is="Common/C_ButtonP2" title="隐私政策" position={[318, 438]} />
      <Text name="txt_notice" {...style.bodySecondary} align="center" position={[34, 508]} size={[520, 28]} />
    </Component>
  </Package>
);
