// Details of a building: effects per level and the upgrade. The house can also change its appearance.

import {
  type CommonProps,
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
} from '#screen/elements';
import { DAY_PALETTE, landscape } from '../art/landscape';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { careerBadge, icon, tag } from '../uiKit/badges';
import { PushButton } from '../uiKit/buttons';
import { Heading, InsetPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { fadingLine, hudPanel, lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';

const [WIDTH, HEIGHT] = [588, 940];
const ROW_WIDTH = 500;
const VISIBLE_IF_CAMP = { ctrl: ['camp'] };
const VISIBLE_IF_HOUSE = { ctrl: ['house'] };

const landscapeImage = svgImage(
  540,
  260,
  draw((defs) => {
    const clipPath = defs.clipPath('<rect width="540" height="260" rx="20"/>');
    const hillPaths = landscape({
      palette: DAY_PALETTE,
      horizon: 170,
      sun: [470, 60],
      clouds: [[90, 60, 0.5, 0.9]],
      drawForeground: (_defs, drawHill) =>
        drawHill('M0 200 Q140 160 300 176 Q460 160 640 200 V400 H0Z', '#9bdc60', '#6fbb46'),
    });
    return `<g clip-path="${clipPath}">${hillPaths}</g>`;
  }),
  { pixelRatio: 1.5 },
);

/** Background of a level number: gold if the building has reached this level. */
const levelNumberBackground = (state: 'reached' | 'unreached') =>
  svgImage(
    46,
    34,
    draw((defs) => {
      const [top, bottom] = state === 'reached' ? ['#ffe98a', '#ffa51f'] : ['#d5d0de', '#aaa4b8'];
      return `<rect width="46" height="34" rx="13" fill="${OUTLINE_COLOR}"/><rect x="3" y="3" width="40" height="28" rx="10" fill="${defs.gradient(top, bottom)}"/>`;
    }),
  );

const levelAndAttributeImages = [
  // "ShuZiDi" means number background, "DianLiang" lit, and "WeiDianLiang" unlit.
  <ImageItem name="ShuZiDi-DianLiang" image={levelNumberBackground('reached')} />,
  <ImageItem name="ShuZiDi-WeiDianLiang" image={levelNumberBackground('unreached')} />,
  <ImageItem name="LV" image={icon('sports-medal', 40)} />,
  <ImageItem name="HP" image={icon('red-heart', 40)} />,
  <ImageItem name="ATK" image={icon('crossed-swords', 40)} />,
];

/** Elements of a row. The screen's code adapts the height of the rows to their text. */
const RowParts = ({ x, width }: { x: number; width: number }) => [
  <DynamicImage name="img" url={lightPanel()} position={[54, 0]} size={[ROW_WIDTH - 54, 34]} fit="fill" />,
  <DynamicImage name="img_dot" position={[0, 0]} size={[46, 34]} fit="fill" touchable={false} />,
  <Text name="lb_lv" {...style.hud} position={[0, 0]} size={[46, 32]} touchable={false} />,
  // Description of the effect.
  <Text
    name="lb_telent"
    bbCode
    {...style.bodySecondary}
    leading={5}
    position={[x, 4]}
    size={[width, 26]}
    autoSize="height"
    touchable={false}
  />,
  <Image name="line" src={fadingLine('right')} position={[54, 38]} size={[ROW_WIDTH - 54, 2]} alpha={0.5} />,
];

const rowsAndButtons = [
  <PushButton name="UpgradeButton" payment="goods" size={[86, 52]} title="升级">
    <NotificationBadge corner={[84, 6]} />
  </PushButton>,
  /** Effect of a level. */
  <Component name="CastleUpgradeItem" id="igre7" size={[ROW_WIDTH, 44]}>
    <RowParts x={66} width={ROW_WIDTH - 80} />
    <Instance name="btn_up" is="UpgradeButton" position={[ROW_WIDTH - 90, 0]} scale={0.7} visible={false} />
  </Component>,
  <Component name="CampButton" size={[200, 180]} button>
    <DynamicImage name="icon" size={[200, 180]} fit="contain" />
  </Component>,
  /** Effect of a level of the house, which may unlock another appearance. */
  <Component name="CastleUpgradeCampItem" id="r8mh16" size={[ROW_WIDTH, 58]}>
    <RowParts x={126} width={ROW_WIDTH - 226} />
    <Instance name="btn_camp" is="CampButton" position={[62, 0]} scale={0.3} />
    <Group name="gp_lv">
      <Image name="img_lock" src={icon('locked', 28)} position={[ROW_WIDTH - 36, 4]} />
    </Group>
    {/* The notification badge is inside the row, because the list would clip it. */}
    <Instance name="btn_up" is="UpgradeButton" position={[ROW_WIDTH - 90, 5]} scale={0.85} />
  </Component>,
  <Component name="AttrComp" id="9cam20" size={[250, 44]}>
    <Image name="img_card" src={lightPanel()} size={[250, 47]} />
    <DynamicImage name="loader_icon" position={[8, 4]} size={[36, 36]} fit="contain" />
    <Text name="txt_name" {...style.attribute} position={[50, 0]} size={[100, 43]} autoSize="shrink" />
    <Text
      name="txt_value"
      {...style.attribute}
      align="right"
      position={[150, 0]}
      size={[90, 43]}
      autoSize="shrink"
    />
  </Component>,
  <Component name="CardContainer" size={[640, 1136]} />,
  <PushButton name="LevelUpButton" kind="primary" size={[230, 84]} title="升级" hasShine>
    <NotificationBadge corner={[230, 0]} />
  </PushButton>,
  <Component name="SkillButton" size={[92, 92]} button>
    <Image name="img_badge" src={careerBadge(0)} position={[16, 0]} size={[60, 60]} />
    <Text name="title" text="战技" {...style.label} position={[-4, 52]} size={[100, 32]} />
    <NotificationBadge corner={[84, 4]} />
  </Component>,
];

interface EffectsProps {
  list: string;
  item: string;
  top: number;
  show: CommonProps['show'];
}
/** Bottom edge of the effects, above the price of the upgrade. */
const EFFECTS_BOTTOM = 772;
/** Effects per level. */
const Effects = ({ list, item, top, show }: EffectsProps) => [
  <Heading text="等级效果" position={[34, top]} width={520} show={show} />,
  <InsetPanel position={[34, top + 36]} size={[520, EFFECTS_BOTTOM - (top + 36)]} show={show} />,
  // 2 px smaller than the panel at the top and bottom, so that its border stays visible.
  <List
    name={list}
    item={item}
    layout="column"
    scroll="vertical"
    padding={[0, 0, 12, 6]}
    position={[44, top + 38]}
    size={[ROW_WIDTH, EFFECTS_BOTTOM - 2 - (top + 38)]}
    show={show}
  />,
];

export default (
  <Package name="CastleUpgrade" id="3laz5ff0">
    {levelAndAttributeImages}
    {rowsAndButtons}
    <Component name="CastleUpgradeMain" id="xpj00" size={[WIDTH, HEIGHT]}>
      <StateController name="ctrl" states={['camp', 'house']} />
      <PopupPanel size={[WIDTH, HEIGHT]} />
      <Image name="img_landscape" src={landscapeImage} position={[24, 40]} />
      <DynamicImage
        name="img_buildings"
        position={[179, 46]}
        size={[230, 200]}
        fit="contain"
        show={VISIBLE_IF_CAMP}
      />
      <AnimationAnchor name="gp_buildings" position={[294, 234]} scale={1.36} />
      <Instance name="btn_l" is="Common/ButtonLeft" position={[34, 150]} />
      <Instance name="btn_r" is="Common/ButtonRight" position={[500, 150]} />
      {/* Opens the battle cards of the camp. */}
      <Instance name="btn_skillfetter" is="SkillButton" position={[34, 50]} show={VISIBLE_IF_CAMP} />
      <Instance name="comp_power" is="Common/C_PowerNum" position={[428, 54]} />
      <Image name="img_background" src={hudPanel(12)} position={[34, 242]} size={[520, 61]} alpha={0.85} />
      <Text
        name="lb_desc"
        {...style.caption}
        leading={3}
        position={[44, 243]}
        size={[500, 54]}
        autoSize="shrink"
      />

      <List
        name="list_attr"
        item="Common/C_AttrNum"
        layout="flowRow"
        perLine={2}
        gap={[8, 6]}
        scroll="vertical"
        position={[40, 312]}
        size={[510, 160]}
        show={VISIBLE_IF_CAMP}
      />
      {/* Attributes of the house. `list_attr` above is for camps. */}
      <List
        name="list_attr2"
        item="AttrComp"
        layout="flowRow"
        perLine={2}
        gap={[8, 6]}
        position={[40, 312]}
        size={[510, 50]}
        show={VISIBLE_IF_HOUSE}
      />

      {/* Unlocks or selects an appearance of the house. */}
      <Group name="gp_camp" show={VISIBLE_IF_HOUSE}>
        <Instance name="sp_check3" is="Common/C_CostComp" position={[84, 388]} />
        <Instance name="btn_unlock" is="Common/C_ButtonP1" title="解锁" position={[300, 374]} />
        <Instance name="btn_battle" is="Common/C_ButtonP4" title="使用" position={[194, 374]} />
        <Image name="img_inbattle" src={tag('使用中', 'confirm', 24)} position={[248, 390]} />
      </Group>

      <Effects list="list_eff" item="CastleUpgradeItem" top={478} show={VISIBLE_IF_CAMP} />
      <Effects list="list_eff2" item="CastleUpgradeCampItem" top={446} show={VISIBLE_IF_HOUSE} />

      <Instance name="sp_check1" is="Common/C_CostComp" position={[66, 790]} />
      <Instance name="sp_check2" is="Common/C_CostComp" position={[66, 836]} />
      <Instance name="btn_lv_up" is="LevelUpButton" position={[286, 790]} />
      <Image name="img_maxLv" src={tag('已满级', 'confirm', 27)} position={[242, 813]} visible={false} />
      {/* Unused so far, like all elements below. */}
      <Instance name="btn_skin" is="SkillButton" position={[460, 50]} visible={false} />
      <Group name="gp_attr_info" visible={false}>
        <Text name="lb_attr_info" {...style.bodySecondary} position={[44, 320]} size={[500, 30]} />
      </Group>
      <Group name="gp_camp_info" visible={false}>
        <Image name="img_info" src={hudPanel(16)} position={[94, 440]} size={[400, 103]} />
        <Text
          name="lb_camp_info"
          {...style.caption}
          color={color.gold}
          leading={6}
          position={[110, 448]}
          size={[368, 84]}
          autoSize="shrink"
        />
      </Group>
      <Group name="gu_rogue" visible={false}>
        <Instance name="rogue" is="CardContainer" position={[-26, -98]} />
      </Group>
    </Component>
  </Package>
);
