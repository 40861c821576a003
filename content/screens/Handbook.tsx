// Hero handbook: new stars add to its score, which strengthens all heroes.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  Package,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import { svgImage, transform } from '../art/svg';
import { chest } from '../art/treasure';
import { star } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { PushButton } from '../uiKit/buttons';
import { InsetPanel, LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { hudPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { NotificationBadge, StageBackdrop } from './common/components';

const [WIDTH, HEIGHT] = [588, 984];
const CELL_SIZE = { width: 124, height: 152 };
const VISIBLE_IF_BONUSES_OPEN = { attrCtrl: ['open'] };

const rewardChest = svgImage(84, 74, transform(chest('royal'), { scale: 1.15 }), { topLeft: [-42, -40] });
const ChestButton = ({ name, isDisabled }: { name: string; isDisabled?: boolean }) => (
  <Component name={name} size={[84, 74]} pivot={[0.5, 0.5]} button>
    <Image name="img_chest" src={rewardChest} grayed={isDisabled} />
    <NotificationBadge corner={[84, 2]} />
  </Component>
);

export default (
  <Package name="Handbook" id="103kbjd0">
    <ChestButton name="RewardButton" />
    <ChestButton name="DisabledRewardButton" isDisabled />
    <PushButton name="ClaimButton" kind="primary" size={[148, 52]} title="点击领取" />
    <PushButton name="DisabledClaimButton" kind="off" size={[148, 52]} title="暂未激活" />
    <ProgressBar name="ScoreBar" size={[336, 24]} color="gold" />

    {/* Score animation, which rises from a hero with new stars. */}
    <Component name="HandbookAddStar" id="e3hoi" size={[90, 36]} blocksTouches={false}>
      <Image name="img_star" src={star()} position={[4, 1]} />
      <Text
        name="txt_value"
        {...style.hudGold}
        fontSize={27}
        align="left"
        position={[40, 0]}
        size={[56, 36]}
      />
    </Component>
    <Component name="HandbookHeroCell" id="xnctb" size={[CELL_SIZE.width, CELL_SIZE.height]}>
      <DynamicImage
        name="loader_quality"
        url="Common/qualityBg_1"
        size={[CELL_SIZE.width, CELL_SIZE.height]}
        fit="fill"
        touchable={false}
      />
      <Instance name="heroBox" is="Common/C_HeroBox" position={[13, 11]} scale={0.98} touchable={false} />
      <Image name="img_star" src={star()} position={[24, 116]} size={[28, 28]} />
      <Text name="txt_num" {...style.hudGold} align="left" position={[56, 115]} size={[60, 30]} />
      {/* Darkens heroes that the player doesn't own. */}
      <Shape
        name="img_grayed"
        shape="rect"
        color="#1f174799"
        radius={14}
        position={[3, 3]}
        size={[CELL_SIZE.width - 6, CELL_SIZE.height - 8]}
        touchable={false}
      />
      <Instance name="btn_get" is="RewardButton" visible={false} />
      <NotificationBadge name="comp_red" corner={[CELL_SIZE.width - 10, CELL_SIZE.height - 22]} />
      <Instance name="comp_star" is="HandbookAddStar" position={[17, 103]} alpha={0} touchable={false} />
    </Component>

    <Component name="HandbookMain" id="xnct0" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['next', 'complete']} />
      <StateController name="attrCtrl" states={['closed', 'open']} />
      <PopupPanel name="comp_bg" title="英雄图鉴" size={[WIDTH, HEIGHT]} hasBanner />
      <Image name="img_total" src={hudPanel(14)} position={[34, 42]} size={[196, 47]} />
      <Image name="img_star" src={star()} position={[28, 46]} />
      <Text name="txt_total" {...style.hudGold} position={[64, 43]} size={[156, 40]} autoSize="shrink" />
      <Instance
        name="btn_attr"
        is="Common/C_ButtonP9"
        title="总加成"
        position={[284, 40]}
        stateLink={{ controller: 'attrCtrl', state: 'open' }}
      />
      <Instance name="btn_reward" is="Common/C_ButtonP9" title="奖励" position={[424, 40]} />

      <LightPanel position={[26, 202]} size={[536, 134]} />
      <Group name="gp_next" show={{ ctrl: ['next'] }}>
        <Text
          name="txt_lack"
          {...style.attribute}
          position={[42, 210]}
          size={[352, 34]}
          autoSize="shrink"
          singleLine
        />
        <Instance name="bar_progress" is="ScoreBar" position={[42, 250]} touchable={false} />
        <Text name="txt_progress" {...style.hud} position={[42, 248]} size={[336, 26]} touchable={false} />
        <Text
          name="txt_attr"
          {...style.bodySecondary}
          color={color.positive}
          weight={700}
          valign="middle"
          position={[42, 284]}
          size={[352, 40]}
          autoSize="shrink"
        />
        <Instance name="btn_get" is="RewardButton" position={[436, 206]} />
        {/* Disabled versions of both buttons, while the next reward isn't reached. */}
        <Instance name="btn_getGrayed" is="DisabledRewardButton" position={[436, 206]} />
        <Instance name="btn_get1" is="ClaimButton" position={[404, 278]} />
        <Instance name="btn_get1Grayed" is="DisabledClaimButton" position={[404, 278]} />
      </Group>
      <Text
        name="txt_complete"
        text="图鉴奖励已全部领取"
        {...style.heading}
        align="center"
        position={[42, 244]}
        size={[500, 48]}
        show={{ ctrl: ['complete'] }}
      />

      <Instance name="comp_career" is="Common/C_HeroTab" position={[24, 344]} scale={0.882} />
      <InsetPanel position={[26, 410]} size={[536, 542]} />
      <List
        name="list_target"
        item="HandbookHeroCell"
        layout="flowRow"
        perLine={4}
        gap={[7, 10]}
        scroll="vertical"
        padding={[6, 4, 12, 8]}
        position={[30, 413]}
        size={[528, 536]}
      />

      <Group name="gp_attr" show={VISIBLE_IF_BONUSES_OPEN}>
        <StageBackdrop name="loader_bg" parentSize={[WIDTH, HEIGHT]} alpha={0.6} />
        <PopupPanel name="comp_panel" title="总加成" position={[74, 340]} size={[440, 290]} />
        <Text
          name="txt_empty"
          text="领取图鉴奖励，永久提升全体英雄"
          {...style.bodySecondary}
          align="center"
          position={[104, 484]}
          size={[380, 28]}
        />
        <List
          name="list_attr"
          item="Common/C_AttrNum3"
          layout="column"
          gap={[0, 12]}
          position={[164, 438]}
          size={[260, 120]}
          valign="middle"
        />
      </Group>
    </Component>
  </Package>
);
