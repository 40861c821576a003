// Gifts for a guest, and the rewards of each friendship level.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  StateController,
  Text,
} from '#screen/elements';
import { nextArrow } from '../uiKit/arrow';
import { icon } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { checkboxImage } from '../uiKit/buttonImages';
import { Heading, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';
import { AnimationAnchor, Count, NotificationBadge } from './common/components';

const [WIDTH, HEIGHT] = [588, 880];

/** Row that compares an attribute with its value at the next friendship level. */
const AttributeRow = ({ index: i }: { index: number }) => [
  <LightPanel position={[30, 424 + i * 54]} size={[528, 46]} />,
  <Text
    name={`txt_cur${i}`}
    {...style.attribute}
    position={[50, 424 + i * 54]}
    size={[260, 45]}
    autoSize="shrink"
  />,
  <Image src={nextArrow()} position={[330, 433 + i * 54]} touchable={false} />,
  <Text
    name={`txt_next${i}`}
    {...style.attribute}
    color={color.positive}
    align="right"
    position={[370, 424 + i * 54]}
    size={[170, 45]}
  />,
];

export default (
  <Package name="BartenderUpgrade" id="6hngxy04">
    {/* Rising text with the friendship points of a gift. */}
    <Component name="FovorAddTipsItem" id="6c6hn" size={[240, 40]} pivot={[0.5, 0.5]} blocksTouches={false}>
      <Text name="txt_des" {...style.name} color="#ffb3c4" align="center" size={[240, 40]} />
    </Component>
    <Component name="FavorFoodItem" id="aw54i" size={[100, 104]}>
      <DynamicImage name="loader_quality" size={[100, 103.6]} fit="fill" />
      <DynamicImage name="img_icon" position={[18, 14]} size={[64, 64]} fit="contain" />
      <Count name="lb_num" />
      <Image name="img_sel" src={checkboxImage('checked')} position={[66, -4]} visible={false} />
      <NotificationBadge name="redPoint" corner={[100, 0]} />
    </Component>
    <ProgressBar name="FavorBar" size={[400, 28]} color="red" title="valueAndMax" />
    <Component name="TipAnchor" size={[240, 40]} blocksTouches={false} />

    <Component name="BartenderUpgradeMain" id="aw540" size={[WIDTH, HEIGHT]}>
      {/* In the order of `GuestState`. */}
      <StateController
        name="cntr_state"
        states={['growing', 'canLevelUp', 'canFinish', 'ready', 'inUse', 'locked']}
      />
      <PopupPanel title="好感度" size={[WIDTH, HEIGHT]} />
      <DynamicImage name="img_bg" position={[18, 42]} size={[552, 282]} fit="fill" touchable={false} />
      <AnimationAnchor name="gp_role" position={[294, 292]} scale={1.7} />
      <AnimationAnchor name="ani_effect" position={[294, 200]} />
      <Instance name="gp_tips" is="TipAnchor" position={[174, 90]} touchable={false} />
      <Instance name="btn_l" is="Common/ButtonLeft" position={[30, 150]} />
      <Instance name="btn_r" is="Common/ButtonRight" position={[504, 150]} />
      <Group name="gp_favor">
        <Image name="img_heart" src={icon('red-heart', 44)} position={[36, 344]} />
        <Text name="txt_favorlv" {...style.heading} position={[92, 330]} size={[300, 34]} />
        <Instance name="bar_favor" is="FavorBar" position={[90, 368]} touchable={false} />
      </Group>
      <AttributeRow index={0} />
      <AttributeRow index={1} />
      <Heading text="爱吃的" position={[34, 538]} width={520} />
      <List
        name="gp_list"
        item="FavorFoodItem"
        layout="row"
        gap={[24, 0]}
        align="center"
        position={[34, 586]}
        size={[520, 110]}
      />
      <Instance
        name="btn_send"
        is="Common/C_ButtonP0"
        title="赠送"
        position={[142, 740]}
        show={{ cntr_state: ['growing', 'locked'] }}
      />
      <Instance
        name="btn_upgrade"
        is="Common/C_ButtonP0"
        title="提升"
        position={[142, 740]}
        show={{ cntr_state: ['canLevelUp'] }}
      />
      <Instance
        name="btn_active"
        is="Common/C_ButtonP0"
        title="激活"
        position={[142, 740]}
        show={{ cntr_state: ['canFinish'] }}
      />
      <Text
        text="已是最好的朋友"
        {...style.heading}
        color={color.positive}
        align="center"
        position={[94, 750]}
        size={[400, 50]}
        show={{ cntr_state: ['ready', 'inUse'] }}
      />
      {/* `btn_accompany` and `btn_unsnatch` are unused so far. */}
      <Instance name="btn_accompany" is="Common/C_ButtonP2" visible={false} />
      <Instance name="btn_unsnatch" is="Common/C_ButtonP2" visible={false} />
    </Component>
  </Package>
);
