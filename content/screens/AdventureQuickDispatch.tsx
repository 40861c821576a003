// List of all outposts, with a button that dispatches heroes to all of them.

import { Component, DynamicImage, Image, Instance, List, Package, Text } from '#screen/elements';
import { icon } from '../uiKit/badges';
import { ProgressBar } from '../uiKit/bars';
import { LightPanel, PopupPanel } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { style } from '../uiKit/text';

const WIDTH = 600;
const HEIGHT = 944;
const BAR_SIZE = { width: 532, height: 190 };

export default (
  <Package name="AdventureQuickDispatch" id="oixcl7c7">
    <ProgressBar name="StorageBar" size={[150, 26]} color="green" />
    {/* Outpost: product, storage and dispatched heroes. */}
    <Component
      name="AdventureQuickBar"
      id="skcm2j"
      size={[BAR_SIZE.width, BAR_SIZE.height]}
      blocksTouches={false}
    >
      <LightPanel position={[0, 0]} size={[BAR_SIZE.width, BAR_SIZE.height - 6]} />
      <DynamicImage name="imgIcon" position={[14, 40]} size={[140, 106]} fit="contain" />
      <DynamicImage name="imgName" position={[14, 8]} size={[140, 34]} fit="contain" />
      <Instance name="bar" is="StorageBar" position={[10, 146]} value={0} />
      <Text name="txtTime" {...style.hud} position={[10, 144]} size={[150, 26]} touchable={false} />
      <DynamicImage name="imgResType" position={[176, 8]} size={[36, 36]} fit="contain" />
      <Text
        name="txtResNum"
        {...style.attribute}
        color={color.accent}
        position={[218, 8]}
        size={[150, 36]}
        autoSize="shrink"
      />
      <Image name="imgUp" src={icon('up-arrow', 28)} position={[384, 12]} />
      <Text
        name="txtUp"
        {...style.attribute}
        color={color.positive}
        position={[418, 8]}
        size={[104, 36]}
        autoSize="shrink"
      />
      <List
        name="listHero"
        item="Common/C_HeroBox2"
        layout="row"
        gap={[8, 0]}
        position={[174, 48]}
        size={[358, 136]}
      />
    </Component>

    <Component name="AdventureQuickDispatchMain" id="febc2e" size={[WIDTH, HEIGHT]}>
      <PopupPanel name="compPanelBg" title="快速派遣" size={[WIDTH, HEIGHT]} />
      <List
        name="listTask"
        item="AdventureQuickBar"
        layout="column"
        gap={[0, 2]}
        scroll="vertical"
        position={[34, 46]}
        size={[BAR_SIZE.width, 772]}
      />
      <Instance name="btnOneKey" is="Common/C_ButtonP1" title="一键派遣" position={[200, 834]} />
    </Component>
  </Package>
);
