// Lists of players, and the heroes of their teams.

import { DynamicImage, Instance, List, Text } from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { EmptyNotice, Heading, InsetPanel, LightPanel } from '../../uiKit/components';
import { style } from '../../uiKit/text';

export const PLAYER_CELL_WIDTH = 512;
const PLAYER_CELL_HEIGHT = 118;
export const PLAYER_CELL_SIZE: Vec2 = [PLAYER_CELL_WIDTH, PLAYER_CELL_HEIGHT];

/** Common elements of all player cells. */
export const playerCell = [
  // Invisible, because players have no card backgrounds and genders yet.
  <DynamicImage name="loader_bg" size={[1, 1]} visible={false} />,
  <LightPanel position={[0, 0]} size={[PLAYER_CELL_WIDTH, PLAYER_CELL_HEIGHT - 6]} />,
  <Instance name="comp_head" is="Common/C_HeadFrameComp" position={[16, 12]} />,
  <DynamicImage name="loader_gender" position={[112, 14]} size={[1, 1]} visible={false} />,
  <Text
    name="txt_name"
    {...style.attribute}
    fontSize={23}
    position={[116, 14]}
    size={[200, 36]}
    autoSize="shrink"
  />,
  <Instance name="comp_power" is="Common/C_PowerNum" position={[114, 58]} />,
];

interface PlayerListProps {
  /** Name of the list. */
  name: string;
  item: string;
  position?: Vec2;
  height: number;
  /** Name of a controller. In its state `empty`, `emptyIcon` and `emptyText` replace the players. */
  controller: string;
  emptyIcon: string;
  emptyText: string;
}
export function PlayerList(props: PlayerListProps) {
  const { name, item, position: [x, y] = [0, 0], height, controller, emptyIcon, emptyText } = props;
  const width = PLAYER_CELL_WIDTH + 20;
  return [
    <InsetPanel position={[x, y]} size={[width, height]} constraints="height" />,
    <EmptyNotice
      iconName={emptyIcon}
      text={emptyText}
      center={[x + width / 2, y + height / 2]}
      constraints="middle-middle"
      show={{ [controller]: ['empty'] }}
    />,
    <List
      name={name}
      item={item}
      layout="column"
      gap={[0, 2]}
      scroll="vertical"
      position={[x + 10, y + 10]}
      size={[PLAYER_CELL_WIDTH, height - 20]}
      constraints="height"
    />,
  ];
}

/** Heading and list of the heroes in a player's team. */
export const FightingHeroes = ({ y }: { y: number }) => [
  <Heading text="出战英雄" position={[34, y]} width={520} />,
  <InsetPanel position={[30, y + 38]} size={[528, 304]} />,
  <List
    name="list_hero"
    item="Common/C_HeroBox2"
    layout="flowRow"
    perLine={4}
    gap={[14, 4]}
    position={[54, y + 52]}
    size={[484, 280]}
  />,
];
