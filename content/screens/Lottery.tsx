// Recruits heroes: a crystal ball shows the candidates.

import { Component, DynamicImage, Image, ImageItem, List, Package, Transition } from '#screen/elements';
import { PAW } from '../art/paw';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { AnimationAnchor, NotificationBadge } from './common/components';
import {
  BackLight,
  createShakeSteps,
  expandFlashSteps,
  Flash,
  fadeFlashSteps,
  fadeFromDarkStep,
  fadeToDarkStep,
  LotteryComponents,
  LotteryFooter,
  lotteryTitle,
  pedestal,
  TITLE_SIZE,
} from './lottery/components';

const BALL_CENTER: [number, number] = [320, 470];
const ballDrawing = draw((defs) => {
  const depthGradient = defs.radialGradient(
    [
      [0, '#ffe3ff'],
      [0.24, '#d59bff'],
      [0.6, '#7a48ea'],
      [1, '#2f1d92'],
    ],
    { center: [0.5, 0.72], radius: 0.78 },
  );
  return `<path d="M-74 84 Q0 120 74 84 L94 134 Q0 160 -94 134Z" fill="${defs.gradient('#ffe98a', '#e8860f')}" stroke="${OUTLINE_COLOR}" stroke-width="7" stroke-linejoin="round"/>
    <path d="M-84 120 Q0 144 84 120" fill="none" stroke="#fff3b8" stroke-width="5" stroke-linecap="round"/>
    <circle cy="-14" r="116" fill="${depthGradient}" stroke="${OUTLINE_COLOR}" stroke-width="7"/>
    <g transform="translate(0 -2) scale(3.6)" fill="#fff" opacity=".34">${PAW}</g>
    <path d="M-92 16 Q-40 66 26 40 T92 -16" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".16"/>
    <path d="M84 44 A104 104 0 0 1 20 88" fill="none" stroke="#ffc8ff" stroke-width="7" stroke-linecap="round" opacity=".8"/>
    <ellipse cx="-48" cy="-74" rx="36" ry="17" transform="rotate(-36 -48 -74)" fill="#fff" opacity=".85"/>
    <circle cx="-86" cy="-30" r="8" fill="#fff" opacity=".7"/>
    <path d="M46 -76 l5 15 15 5 -15 5 -5 15 -5 -15 -15 -5 15 -5z M-44 24 l4 11 11 4 -11 4 -4 11 -4 -11 -11 -4 11 -4z M72 -4 l3 9 9 3 -9 3 -3 9 -3 -9 -9 -3 9 -3z" fill="#ffe27a"/>`;
});
const ball = svgImage(300, 300, ballDrawing, { topLeft: [-150, -140] });

export default (
  <Package name="Lottery" id="k4zi67el">
    <LotteryComponents id="igree" />
    <ImageItem name="GuangGao01" image={lotteryTitle('酒馆招募', '水晶球里，新的伙伴正在赶来')} />
    <Component
      name="LotteryItem"
      id="nw3rr"
      size={[...TITLE_SIZE]}
      button={{ mode: 'radio', pressEffect: 'none' }}
    >
      <DynamicImage name="icon" size={[...TITLE_SIZE]} fit="contain" />
      <NotificationBadge corner={[TITLE_SIZE[0], 0]} />
    </Component>

    <Component name="LotteryMain" id="igre0" size={[640, 1136]} blocksTouches={false}>
      <BackLight position={BALL_CENTER} />
      <Image
        name="img_disc"
        src={pedestal}
        position={[60, 526]}
        constraints="middle-middle"
        touchable={false}
      />
      <Image
        name="img_bg2"
        src={ball}
        position={BALL_CENTER}
        pivot={[0.5, 0.5]}
        anchor
        constraints="middle-middle"
        touchable={false}
      />
      {/* Two heroes of the team on both sides of the ball, and the light that bursts out of it. */}
      <AnimationAnchor name="gp_role1" position={[132, 616]} constraints="middle-middle" />
      <AnimationAnchor name="gp_role2" position={[508, 616]} constraints="middle-middle" />
      <AnimationAnchor name="gp_role4" position={BALL_CENTER} scale={1.5} constraints="middle-middle" />
      <List
        name="list"
        item="LotteryItem"
        layout="column"
        selection="single"
        position={[110, 82]}
        size={[...TITLE_SIZE]}
      />
      <LotteryFooter qualities={[4, 5]} itemName="英雄" />
      <Flash name="gp_role3" position={BALL_CENTER} />
      {/* Played in this order: the ball shakes in the dark, a flash fills the screen, and both fade. */}
      <Transition
        name="draw"
        steps={[
          {
            startMs: 0,
            target: 'img_bg2',
            prop: 'scale',
            from: [1, 1],
            to: [0.9, 0.9],
            ms: 200,
            ease: 'quadOut',
          },
          fadeToDarkStep,
          ...createShakeSteps('img_bg2', 60, [-4, 4, -5, 5, -6, 6, 0]),
        ]}
      />
      <Transition
        name="flash"
        steps={[
          { startMs: 0, target: 'img_bg2', prop: 'scale', from: [0.9, 0.9], to: [1.2, 1.2], ms: 120 },
          ...expandFlashSteps,
          { startMs: 260, target: 'img_bg2', prop: 'scale', to: [1, 1] },
        ]}
      />
      <Transition name="fadeFromDark" steps={[...fadeFlashSteps, fadeFromDarkStep]} />
    </Component>
  </Package>
);
