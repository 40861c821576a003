// Typical screen of the game: 300 objects in cells, with buttons, texts, images, states and constraints.

import type { ChildData, ComponentItem, PackageData } from '../../../src/engine/ui/format';

export const PKG = 'Bench';
const ID = 'benchui0';
export const OBJECT_COUNT = 300;

const urlOf = (id: string): string => `ui://${ID}${id}`;
export const CELL_URL = urlOf('cell');
export const CELL_HEIGHT = 140;
export const LIST_HEIGHT = 1000;

const cell: ComponentItem = {
  type: 'component',
  id: 'cell',
  name: 'Cell',
  size: [120, CELL_HEIGHT],
  controlType: 'button',
  controllers: [{ name: 'c1', states: ['locked', 'open'] }],
  children: [
    {
      type: 'image',
      name: 'img_bg',
      src: urlOf('pic'),
      size: [120, CELL_HEIGHT],
      constraints: [{ kinds: ['width'] }],
    },
    { type: 'dynamicImage', name: 'icon', position: [20, 10], size: [80, 80], fit: 'contain' },
    {
      type: 'text',
      name: 'title',
      text: '等级 20',
      position: [0, 95],
      size: [120, 24],
      fontSize: 20,
      align: 'center',
    },
    { type: 'text', name: 'txt_num', text: 'x99', position: [70, 70], fontSize: 18 },
    {
      type: 'image',
      name: 'img_lock',
      src: urlOf('pic'),
      position: [40, 30],
      size: [40, 40],
      stateBindings: [{ controller: 'c1', prop: 'visible', states: [0] }],
    },
  ],
};

/** A cell and its children. */
const OBJECTS_PER_CELL = 1 + cell.children.length;
const cells: ChildData[] = Array.from({ length: OBJECT_COUNT / OBJECTS_PER_CELL }, (_, i) => ({
  type: 'component',
  name: `comp_${i}`,
  src: urlOf('cell'),
  // The rows overlap, so that all objects fit on the screen and are drawn.
  position: [(i % 5) * 125, Math.floor(i / 5) * 110],
  title: `英雄 ${i}`,
  states: { c1: i % 2 },
}));

export const benchPackage = {
  id: ID,
  name: PKG,
  atlases: [{ file: 'bench.png', scale: 2 }],
  items: [
    {
      type: 'image',
      id: 'pic',
      name: 'pic',
      atlas: 0,
      rect: [0, 0, 64, 64],
      size: [32, 32],
      nineSlice: [8, 8, 8, 8],
    },
    cell,
    { type: 'component', id: 'main', name: 'Main', size: [640, 1136], children: cells },
    {
      type: 'component',
      id: 'list',
      name: 'ListMain',
      size: [640, 1136],
      children: [
        {
          type: 'list',
          name: 'list',
          layout: 'column',
          cellUrl: CELL_URL,
          size: [640, LIST_HEIGHT],
          overflow: 'scroll',
        },
      ],
    },
  ],
} satisfies PackageData;
