// Gem inventory, a page of the player's role screen.

import {
  Component,
  DynamicImage,
  Image,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { icon } from '../uiKit/badges';
import { buttonBackground } from '../uiKit/buttonImages';
import { PushButton } from '../uiKit/buttons';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge } from './common/components';
import { Inventory } from './equip/inventory';

const PINNED_TO_BOTTOM = 'bottom-bottom';
const TYPE_BUTTON_SIZE = { width: 150, height: 46 };

export default (
  <Package name="RoleGem" id="g6wtak2f">
    <PushButton name="RoleEquipButton" id="r181q" kind="primary" size={[200, 64]}>
      <NotificationBadge name="comp_red" corner={[200, 0]} />
    </PushButton>
    <Component name="RoleGemComp" id="r181g" size={[100, 112]}>
      {/* Moved down, because tags overlap the top edge of the gem. */}
      <Instance name="comp_gem" is="Common/C_GemBox" position={[0, 8]} />
      <Image name="img_up" src={icon('up-arrow', 32)} position={[3, 70]} visible={false} touchable={false} />
    </Component>
    <Component
      name="GemTypeButton"
      id="r181i"
      size={[TYPE_BUTTON_SIZE.width, TYPE_BUTTON_SIZE.height]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <StateController name="button" states={['up', 'down']} />
      <Image
        name="img_on"
        src={buttonBackground('primary', 52)}
        size={[TYPE_BUTTON_SIZE.width, TYPE_BUTTON_SIZE.height]}
        show={{ button: ['down'] }}
      />
      <DynamicImage
        name="img_iconN"
        position={[12, 7]}
        size={[30, 30]}
        fit="contain"
        show={{ button: ['up'] }}
      />
      <DynamicImage
        name="img_iconS"
        position={[12, 7]}
        size={[30, 30]}
        fit="contain"
        show={{ button: ['down'] }}
      />
      <Text name="txt_title" {...style.hud} align="left" position={[50, 0]} size={[96, 42]} />
    </Component>
    <PushButton name="ExpandButton" kind="secondary" size={[150, 64]} title="全部" />
    {/* Filter by type of gem, which opens above its button. */}
    <Component name="GemFilterComp" id="r181l" size={[170, 400]} blocksTouches={false}>
      <StateController name="ctrl" states={['closed', 'open']} />
      <Image
        name="img_background"
        src={hudPanel(16)}
        position={[0, 0]}
        size={[170, 329]}
        show={{ ctrl: ['open'] }}
      />
      <List
        name="list_type"
        item="GemTypeButton"
        layout="column"
        selection="single"
        position={[10, 4]}
        size={[TYPE_BUTTON_SIZE.width, 7 * TYPE_BUTTON_SIZE.height]}
        show={{ ctrl: ['open'] }}
      />
      <Instance name="btn_expand" is="ExpandButton" position={[10, 334]} />
    </Component>
    <Component name="Backdrop" size={[640, 400]}>
      <Shape shape="rect" color="#180e38" alpha={0.4} size={[640, 400]} radius={30} constraints="height" />
    </Component>

    <Component name="RoleGemMain" id="r1810" size={[640, 400]} blocksTouches={false}>
      {/* Only one state so far. */}
      <StateController name="ctrl" states={['all']} />
      <Inventory name="list_gem" item="RoleGemComp" gap={-4} emptyText="还没有多余的宝石，去密室抽几颗吧" />
      <Instance
        name="btn_merge"
        is="RoleEquipButton"
        title="一键合成"
        position={[406, 298]}
        constraints={PINNED_TO_BOTTOM}
      />
      {/* Dims the gems while the filter is open. */}
      <Instance name="gp_mask" is="Backdrop" constraints="height" visible={false} />
      <Instance name="com_filter" is="GemFilterComp" position={[24, -36]} constraints={PINNED_TO_BOTTOM} />
    </Component>
  </Package>
);
