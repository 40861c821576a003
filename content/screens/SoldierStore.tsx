// Hero shop: three face-down cards, replaced after a while.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  ImageItem,
  Instance,
  List,
  Package,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../src/data/qualities';
import { PAW } from '../art/paw';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { saleBadge, tag } from '../uiKit/badges';
import { PushButton } from '../uiKit/buttons';
import { PopupPanel } from '../uiKit/components';
import { heroBackground } from '../uiKit/frames';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';

const CARD_SIZE = { width: 176, height: 268 };
const [WIDTH, HEIGHT] = [608, 520];

const cardBack = svgImage(
  CARD_SIZE.width,
  CARD_SIZE.height,
  draw(
    (defs) => `<rect width="${CARD_SIZE.width}" height="${CARD_SIZE.height}" rx="22" fill="${OUTLINE_COLOR}"/>
    <rect x="4" y="4" width="${CARD_SIZE.width - 8}" height="${CARD_SIZE.height - 8}" rx="18" fill="#ffc94a"/>
    <rect x="9" y="9" width="${CARD_SIZE.width - 18}" height="${CARD_SIZE.height - 18}" rx="14" fill="${defs.gradient('#7b7ff2', '#2f2a80')}"/>
    <g transform="translate(88 136) scale(3.6)" fill="#ffd04a" opacity=".85">${PAW}</g>`,
  ),
);

export default (
  <Package name="SoldierStore" id="latd2iqg">
    <ImageItem name="card_0" image={cardBack} />
    <ImageItem name="sale" image={saleBadge()} />
    {Array.from({ length: HeroMaxQuality }, (_, i) => (
      <ImageItem
        name={`card_${i + 1}`}
        image={heroBackground(heroGrade(i + 1).quality, CARD_SIZE.width, CARD_SIZE.height)}
      />
    ))}
    <PushButton name="BuyButton" kind="primary" size={[160, 64]} indent={34}>
      <DynamicImage name="icon" position={[18, 10]} size={[40, 40]} fit="contain" />
    </PushButton>
    {/* Card with a hero. It is face-down until the player turns it over. */}
    <Component
      name="SoldierStoreCard"
      id="q6c65"
      size={[CARD_SIZE.width, CARD_SIZE.height + 84]}
      pivot={[0.5, 0.5]}
    >
      <StateController name="c1" states={['hidden', 'offered', 'hired']} />
      <DynamicImage
        name="img_card"
        url="card_0"
        size={[CARD_SIZE.width, CARD_SIZE.height]}
        pivot={[0.5, 0.5]}
        fit="fill"
      />
      {/* Burst of light when the card is turned over. */}
      <AnimationAnchor name="gp_role1" position={[CARD_SIZE.width / 2, CARD_SIZE.height / 2]} scale={0.8} />
      <Group name="gp_face" show={{ c1: ['offered', 'hired'] }}>
        <DynamicImage name="img_hero" position={[18, 44]} size={[140, 140]} fit="contain" />
        <DynamicImage name="img_banner" position={[12, 10]} size={[34, 102]} fit="fill" touchable={false} />
        <DynamicImage name="img_job" position={[4, 4]} size={[48, 48]} fit="contain" touchable={false} />
        <DynamicImage name="img_name" position={[12, 200]} size={[152, 40]} fit="contain" touchable={false} />
      </Group>
      {/* Discount, such as 8折 for 20 % off. */}
      <DynamicImage
        name="img_dis"
        position={[112, -8]}
        size={[70, 70]}
        fit="contain"
        show={{ c1: ['offered'] }}
      />
      <Text
        name="txt_discount"
        {...style.hud}
        position={[112, 12]}
        size={[70, 32]}
        show={{ c1: ['offered'] }}
      />
      <Image
        name="img_hired"
        src={tag('已招募', 'confirm', 24)}
        position={[38, 116]}
        show={{ c1: ['hired'] }}
      />
      <Instance
        name="btn_open"
        is="Common/C_ButtonP9"
        title="翻开"
        position={[23, CARD_SIZE.height + 16]}
        show={{ c1: ['hidden'] }}
      />
      <Instance
        name="btn_buy"
        is="BuyButton"
        position={[8, CARD_SIZE.height + 12]}
        show={{ c1: ['offered'] }}
      />
      <NotificationBadge corner={[150, CARD_SIZE.height + 16]} />
      <Transition
        name="roll"
        steps={[
          {
            startMs: 0,
            target: 'img_card',
            prop: 'scale',
            from: [1, 1],
            to: [0, 1.05],
            ms: 120,
            ease: 'quadIn',
          },
          {
            startMs: 120,
            target: 'img_card',
            prop: 'scale',
            from: [0, 1.05],
            to: [1, 1],
            ms: 120,
            ease: 'quadOut',
          },
        ]}
      />
    </Component>

    <Component name="SoldierStoreMain" id="q6c60" size={[WIDTH, HEIGHT]}>
      <PopupPanel title="佣兵营地" name="comp_bg" size={[WIDTH, HEIGHT]} />
      <Instance name="btn_close" is="Common/ButtonClose" position={[WIDTH - 52, -20]} />
      <List
        name="list_card"
        item="SoldierStoreCard"
        layout="row"
        gap={[12, 0]}
        position={[28, 58]}
        size={[552, 352]}
      />
      <Text name="txt_time" {...style.attribute} align="center" position={[54, 432]} size={[500, 40]} />
    </Component>
  </Package>
);
