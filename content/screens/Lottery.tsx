// The crystal ball shows who wants to join.

import { Component, Image, List, Loader, Package, PictureItem, Transition } from '#screen/elements';
import { emoji } from '../art/icons';
import { draw, picture } from '../art/svg';
import { FigurePlace, RedPoint } from './common/parts';
import { BackLight, DrawFoot, DrawParts, disc, drawTitle, shake, TITLE } from './lottery/draw';

const BALL: [number, number] = [320, 430];
const ball = picture(300, 300, emoji('crystal-ball', 280), { from: [-150, -150] });
const flash = picture(
  40,
  40,
  draw((paint) => {
    const light = paint.radial([
      [0, '#ffffff'],
      [0.6, '#fff6c0', 0.9],
      [1, '#c9a2ff', 0],
    ]);
    return `<circle cx="20" cy="20" r="20" fill="${light}"/>`;
  }),
);

export default (
  <Package name="Lottery" id="k4zi67el">
    <DrawParts id="igree" />
    <PictureItem name="GuangGao01" of={drawTitle('酒馆招募', '水晶球里，新的伙伴正在赶来')} />
    <Component name="LotteryItem" id="nw3rr" size={[...TITLE]} button={{ mode: 'radio', down: 'none' }}>
      <Loader name="icon" size={[...TITLE]} fit="contain" />
      <RedPoint corner={[TITLE[0], 0]} />
    </Component>

    <Component name="LotteryMain" id="igre0" size={[640, 1136]} opaque={false}>
      <BackLight at={BALL} />
      <Image name="img_disc" src={disc} at={[60, 526]} follow="middle-middle" touchable={false} />
      <Image
        name="img_bg2"
        src={ball}
        at={BALL}
        pivot={[0.5, 0.5]}
        anchor
        follow="middle-middle"
        touchable={false}
      />
      <FigurePlace name="gp_role1" at={[112, 640]} />
      <FigurePlace name="gp_role2" at={[528, 640]} />
      <FigurePlace name="gp_role4" at={BALL} />
      <List
        name="list"
        item="LotteryItem"
        layout="column"
        selection="single"
        at={[110, 82]}
        size={[...TITLE]}
      />
      <DrawFoot qualities={[4, 5]} things="英雄" />
      <FigurePlace name="gp_role3" at={BALL} />
      <Image
        name="img_flash"
        src={flash}
        at={BALL}
        pivot={[0.5, 0.5]}
        anchor
        alpha={0}
        follow="middle-middle"
        touchable={false}
      />
      <Transition
        name="draw"
        steps={[
          {
            at: 0,
            target: 'img_bg2',
            prop: 'scale',
            from: [1, 1],
            to: [0.88, 0.88],
            ms: 260,
            ease: 'quadOut',
          },
          ...shake('img_bg2', 260, [-5, 5, -6, 6, -7, 7, 0]),
          { at: 750, target: 'img_bg2', prop: 'scale', from: [0.88, 0.88], to: [1.25, 1.25], ms: 200 },
          { at: 760, target: 'img_flash', prop: 'alpha', from: 0, to: 1, ms: 140 },
          {
            at: 760,
            target: 'img_flash',
            prop: 'scale',
            from: [4, 4],
            to: [60, 60],
            ms: 420,
            ease: 'quadIn',
          },
          { at: 1180, target: 'img_bg2', prop: 'scale', from: [1, 1], to: [1, 1], ms: 10 },
          { at: 1200, target: 'img_flash', prop: 'alpha', from: 1, to: 0, ms: 300 },
        ]}
      />
    </Component>
  </Package>
);
