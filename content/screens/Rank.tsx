// Leaderboard.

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
} from '#screen/elements';
import { emoji } from '../art/icons';
import { outlinedText } from '../art/outlinedText';
import { svgImage, transform } from '../art/svg';
import { icon } from '../uiKit/badges';
import { TabButton } from '../uiKit/buttons';
import { TitleRibbon } from '../uiKit/components';
import { color } from '../uiKit/palette';
import { lightPanel } from '../uiKit/panels';
import { style } from '../uiKit/text';
import { BackButton, MenuBackground, MenuBottom, MenuTop } from './common/menu';

const ROW_WIDTH = 612;
const RANKINGS: [icon: string, name: string][] = [
  ['castle', '关卡'],
  ['crossed-swords', '战力'],
  ['volcano', '深渊'],
];
const MEDALS = ['1st-place-medal', '2nd-place-medal', '3rd-place-medal'];

const rankingIcons = [
  RANKINGS.map(([symbol, name], i) => (
    <ImageItem
      name={`rank_type_${i + 1}`}
      image={svgImage(
        150,
        46,
        transform(emoji(symbol, 38), { x: 36, y: 23 }) +
          transform(outlinedText(name, { size: 25, outlineWidth: 6 }), { x: 94, y: 23 }),
      )}
    />
  )),
  MEDALS.map((name, i) => <ImageItem name={`JiangPai-${i}`} image={icon(name, 62)} />),
];

export default (
  <Package name="Rank" id="2pc0jrst">
    {rankingIcons}
    <TabButton name="RankTab" width={190}>
      <DynamicImage name="icon" position={[20, 8]} size={[150, 46]} fit="none" touchable={false} />
    </TabButton>
    <BackButton />

    {/* Row of a player. */}
    <Component name="RankPlayerComp" id="ko2i9" size={[ROW_WIDTH, 104]}>
      {/* The first three ranks have medals ("JiangPai"). `own` is the player's own row below the list. */}
      <StateController name="c1" states={['first', 'second', 'third', 'other', 'own']} selected={3} />
      {/* Value by which players are ranked. */}
      <StateController name="c2" states={['level', 'power', 'floor']} />
      <Image name="img_card" src={lightPanel()} size={[ROW_WIDTH, 101]} />
      <DynamicImage name="img_rank" position={[14, 18]} size={[62, 62]} fit="contain" url="JiangPai-0" />
      <Text
        name="txt_rank"
        {...style.heading}
        fontSize={30}
        align="center"
        position={[8, 26]}
        size={[76, 46]}
        autoSize="shrink"
      />
      <DynamicImage name="img_head" position={[98, 16]} size={[66, 66]} fit="fill" />
      <DynamicImage name="img_headF" position={[90, 8]} size={[82, 82]} fit="fill" />
      <Text
        name="txt_name"
        {...style.attribute}
        fontSize={23}
        position={[188, 28]}
        size={[220, 42]}
        autoSize="shrink"
      />
      {/* Level of the campaign, or floor of the tower. */}
      {[
        { name: 'txt_level', state: 'level' },
        { name: 'txt_layer', state: 'floor' },
      ].map(({ name, state }) => (
        <Text
          name={name}
          {...style.heading}
          color={color.accent}
          align="right"
          position={[410, 26]}
          size={[184, 44]}
          autoSize="shrink"
          show={{ c2: [state] }}
        />
      ))}
      <Group name="gp_power" show={{ c2: ['power'] }}>
        <Instance name="comp_power" is="Common/C_PowerNum" position={[466, 32]} />
      </Group>
    </Component>

    <Component name="RankMain" id="ko2i1" size={[640, 1136]}>
      <StateController name="c1" states={['level', 'power', 'floor']} />
      <MenuBackground />
      <MenuTop />
      <TitleRibbon text="排行榜" position={[180, 78]} width={280} />
      <List
        name="list_tab"
        item="RankTab"
        layout="row"
        gap={[12, 0]}
        selection="single"
        position={[23, 168]}
        size={[594, 58]}
      />
      <List
        name="list_rank"
        item="RankPlayerComp"
        layout="column"
        scroll="vertical"
        position={[14, 236]}
        size={[ROW_WIDTH, 672]}
        constraints="height"
      />
      <Text
        name="txt_empty"
        text="还没有人上榜，快去争第一"
        {...style.label}
        position={[70, 540]}
        size={[500, 40]}
        constraints="middle-middle"
      />
      {/* The player's own row. */}
      <Instance
        name="comp_self"
        is="RankPlayerComp"
        set={{ c1: 'own' }}
        position={[14, 922]}
        constraints="bottom-bottom"
      />
      <MenuBottom />
      <Instance name="btn_close" is="BackButton" position={[16, 1050]} constraints="bottom-bottom" />
    </Component>
  </Package>
);
