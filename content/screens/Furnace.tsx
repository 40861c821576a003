// Research tree, details of the selected node, and its actions.

import { Component, DynamicImage, Group, Image, ImageItem, Instance, Package, Text } from '#screen/elements';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { nextArrow } from '../uiKit/arrow';
import { icon, tag } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { TitleRibbon } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { hudPanel, lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { AnimationAnchor, NotificationBadge } from './common/components';

const CELL_SIZE = { width: 120, height: 136 };
const ICON_SIZE = 84;
const ICON_X = (CELL_SIZE.width - ICON_SIZE) / 2;

/** Links of the tree consist of three lines on top of each other. */
const LINK_LINES = [
  { fill: OUTLINE_COLOR, thickness: 11 },
  { fill: '#6b69cf', thickness: 7 },
  { fill: '#ffd34d', thickness: 3 }, // highlight for completed research
];
/** `nline` is a straight piece, `ndot` a corner. */
const linkImages = LINK_LINES.map(({ fill, thickness }, i) => {
  const radius = thickness / 2;
  const line = `<rect width="12" height="${thickness}" fill="${fill}"/>`;
  const dot = `<circle cx="${radius}" cy="${radius}" r="${radius}" fill="${fill}"/>`;
  return [
    <ImageItem name={`nline${i + 1}`} image={svgImage(12, thickness, line)} />,
    <ImageItem name={`ndot${i + 1}`} image={svgImage(thickness, thickness, dot)} />,
  ];
});

const selectionFrame = svgImage(
  ICON_SIZE + 16,
  ICON_SIZE + 16,
  `<rect x="3" y="3" width="${ICON_SIZE + 10}" height="${ICON_SIZE + 10}" rx="24" fill="none" stroke="#fff2a0" stroke-opacity=".45" stroke-width="6"/>
      <rect x="6" y="6" width="${ICON_SIZE + 4}" height="${ICON_SIZE + 4}" rx="21" fill="none" stroke="#ffd34d" stroke-width="5"/>`,
);
const nodeTile = svgImage(
  ICON_SIZE,
  ICON_SIZE + 4,
  draw((defs) => {
    const shadow = `<rect y="4" width="${ICON_SIZE}" height="${ICON_SIZE}" rx="18" fill="#140a28" opacity=".35"/>`;
    const outline = `<rect width="${ICON_SIZE}" height="${ICON_SIZE}" rx="18" fill="${OUTLINE_COLOR}"/>`;
    const border = `<rect x="3" y="3" width="${ICON_SIZE - 6}" height="${ICON_SIZE - 6}" rx="15" fill="#fffbe6"/>`;
    const body = `<rect x="6" y="6" width="${ICON_SIZE - 12}" height="${ICON_SIZE - 12}" rx="12" fill="${defs.gradient('#ffe9b8', '#f2b65c')}"/>`;
    return `${shadow}${outline}
      ${border}${body}`;
  }),
);

const researchNode = (
  <Component name="FurnaceItemSkin" id="oc8m1j" size={[CELL_SIZE.width, CELL_SIZE.height]} blocksTouches>
    <Instance name="sp_bg" is="Tile" position={[ICON_X, 0]} touchable={false} />
    <DynamicImage
      name="sp_icon"
      position={[ICON_X + 13, 12]}
      size={[ICON_SIZE - 26, ICON_SIZE - 26]}
      fit="contain"
    />
    <DynamicImage
      name="img_mask"
      position={[ICON_X + 3, 3]}
      size={[ICON_SIZE - 6, ICON_SIZE - 6]}
      fit="fill"
    />
    <Image name="img_selected" src={selectionFrame} position={[ICON_X - 8, -8]} visible={false} />
    <AnimationAnchor name="img_fusing" position={[CELL_SIZE.width / 2, ICON_SIZE / 2]} />
    <Image name="img_max" src={tag('满级', 'confirm')} position={[62, -8]} visible={false} />
    <Instance name="sp_bar1" is="LevelBar" position={[10, 80]} touchable={false} />
    {/* The bar of the detail view. `sp_bar1` is the one in the tree. */}
    <Instance name="sp_bar" is="LevelBar" position={[10, 80]} touchable={false} visible={false} />
    <Group name="gp_name">
      <Text
        name="lb_name"
        {...style.caption}
        fontSize={18}
        position={[-16, 106]}
        size={[CELL_SIZE.width + 32, 28]}
        singleLine
        autoSize="shrink"
      />
      <Text name="lb_lv" {...style.caption} position={[0, 80]} size={[CELL_SIZE.width, 24]} visible={false} />
    </Group>
    <NotificationBadge name="img_red" corner={[ICON_X + ICON_SIZE, 0]} />
  </Component>
);

const DETAILS_SIZE = { width: 612, height: 194 };
const details = (
  <Component name="FurnaceDetailsViewSkin" id="oc8m1i" size={[DETAILS_SIZE.width, DETAILS_SIZE.height]}>
    <Image name="img_card" src={lightPanel()} size={[DETAILS_SIZE.width, DETAILS_SIZE.height + 3]} />
    <Instance name="sp_item" is="FurnaceItemSkin" position={[16, 36]} touchable={false} />
    <Text name="lbl_name" {...style.heading} position={[152, 12]} size={[240, 34]} autoSize="shrink" />
    <Group name="gp_time">
      {/* Hourglass ("shalou"), which moves during a research. */}
      <Image name="img_shalou" src={icon('hourglass-not-done', 30)} position={[426, 14]} />
      <AnimationAnchor name="gp_shalou" position={[441, 29]} scale={0.75} />
      <Text name="lbl_time" {...style.attribute} color={color.accent} position={[462, 12]} size={[136, 34]} />
    </Group>
    <Group name="gp_curr">
      <Text text="现在" {...style.bodySecondary} position={[152, 60]} size={[60, 28]} />
      <Text
        name="lbl_curr"
        {...style.body}
        position={[206, 59]}
        size={[386, 30]}
        autoSize="shrink"
        singleLine
      />
    </Group>
    <Instance name="ico_arrow" is="Arrow" position={[158, 94]} />
    <Group name="gp_next">
      <Text text="升级" {...style.bodySecondary} position={[152, 130]} size={[60, 28]} />
      <Text
        name="lbl_next"
        {...style.body}
        color={color.positive}
        position={[206, 129]}
        size={[386, 30]}
        autoSize="shrink"
        singleLine
      />
    </Group>
  </Component>
);

const PINNED_TO_BOTTOM = 'bottom-bottom';

export default (
  <Package name="Furnace" id="84pejdf9">
    {linkImages}
    <Component name="Tile" size={[ICON_SIZE, ICON_SIZE]} blocksTouches={false}>
      <Image src={nodeTile} />
    </Component>
    <Component name="Arrow" size={[26, 26]} blocksTouches={false}>
      <Image src={nextArrow('down')} />
    </Component>
    <ProgressBar name="LevelBar" size={[100, 22]} color="green" title="valueAndMax" fontSize={18} />
    {researchNode}
    {details}
    <Component name="TreeView" size={[640, 560]} scroll="vertical" />

    <Component name="FurnaceMain" id="oc8m1k" size={[640, 1136]} blocksTouches={false}>
      <DynamicImage
        name="img_bg"
        size={[640, 1136]}
        fit="cover"
        constraints={['width', 'height']}
        touchable={false}
      />
      <Instance name="gp_list" is="TreeView" position={[0, 66]} size={[640, 646]} constraints="height" />
      <Instance
        name="sp_details"
        is="FurnaceDetailsViewSkin"
        position={[14, 722]}
        constraints={PINNED_TO_BOTTOM}
      />

      <Image
        name="img_maxLv"
        src={tag('已研究完成', 'confirm', 27)}
        position={[232, 946]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Group name="gp_locked">
        <Image
          name="img_lockBackground"
          src={hudPanel(14)}
          position={[20, 930]}
          size={[600, 67]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Text
          name="lbl_cond"
          {...style.caption}
          position={[20, 932]}
          size={[600, 58]}
          autoSize="shrink"
          constraints={PINNED_TO_BOTTOM}
        />
        {/* Unused so far. */}
        <Instance
          name="btn_locked"
          is="Common/C_ButtonP2"
          visible={false}
          position={[220, 934]}
          constraints={PINNED_TO_BOTTOM}
        />
      </Group>
      <Group name="gp_research">
        {/* `lbl_name1` and `lbl_time1` are unused so far. */}
        <Text name="lbl_name1" {...style.caption} position={[20, 920]} size={[200, 26]} visible={false} />
        <Text name="lbl_time1" {...style.caption} position={[220, 920]} size={[200, 26]} visible={false} />
        <Instance
          name="btn_watchAd"
          is="Common/C_ButtonP10"
          title="加速"
          position={[60, 928]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Instance
          name="lbl_adTimes"
          is="AdCount"
          position={[60, 994]}
          constraints={PINNED_TO_BOTTOM}
          touchable={false}
        />
        <Instance
          name="btn_speedUp"
          is="Common/C_ButtonP1"
          title="立即完成"
          position={[370, 928]}
          constraints={PINNED_TO_BOTTOM}
        />
        <Instance
          name="lbl_speed"
          is="Common/C_CostComp"
          position={[390, 994]}
          scale={0.9}
          constraints={PINNED_TO_BOTTOM}
        />
      </Group>
      <Instance
        name="gp_price"
        is="Common/C_CostComp"
        position={[70, 948]}
        size={[230, 38]}
        constraints={PINNED_TO_BOTTOM}
      />
      <Instance
        name="btn_fuse"
        is="Common/C_ButtonP0"
        title="研究"
        position={[326, 926]}
        size={[250, 84]}
        constraints={PINNED_TO_BOTTOM}
      />
    </Component>
    {/* Remaining rewarded ads of the day. */}
    <Component name="AdCount" size={[210, 30]} blocksTouches={false}>
      <Text name="txt_num" {...style.caption} size={[210, 30]} />
    </Component>

    {/* A research is complete. */}
    <Component name="FurnaceSuccMain" id="hqki3h" size={[520, 380]} blocksTouches={false}>
      <Image src={hudPanel(24)} position={[0, 40]} size={[520, 300]} />
      <TitleRibbon text="研究成功" position={[90, 0]} width={340} height={80} color="gold" />
      <AnimationAnchor name="gp_ani" position={[260, 60]} />
      <Instance name="sp_item" is="FurnaceItemSkin" position={[200, 112]} touchable={false} />
      <Text name="lbl_name" {...style.name} align="center" position={[40, 250]} size={[440, 34]} />
      <Text
        name="lbl_curr"
        {...style.caption}
        color={color.gold}
        position={[30, 286]}
        size={[460, 32]}
        autoSize="shrink"
      />
    </Component>
  </Package>
);
