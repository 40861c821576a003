// Heroes as cells, in the formation and as table rows; stars, power and profile pictures.

import {
  Component,
  DynamicImage,
  FontItem,
  Image,
  Instance,
  List,
  Shape,
  StateController,
  Text,
} from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { outlinedText } from '../../art/outlinedText';
import { svgImage } from '../../art/svg';
import { icon, star } from '../../uiKit/badges';
import { checkboxImage, squareButtonImage } from '../../uiKit/buttonImages';
import { emptyCell } from '../../uiKit/frames';
import { color } from '../../uiKit/palette';
import { headFrame, insetPanel, levelBackground, lightPanel, powerBackground } from '../../uiKit/panels';
import { style } from '../../uiKit/text';
import { AnimationAnchor, CareerBadge, NotificationBadge, SpecialHeroTag, StarRow } from './components';

const CELL_SIZE: Vec2 = [100, 100];

/** Five stars, 23 px wide, which overlap by 8 px. */
const Stars = ({ name, id }: { name: string; id?: string }) => (
  <Component name={name} id={id} size={[83, 23]} blocksTouches={false}>
    {[0, 1, 2, 3, 4].map((i) => (
      <DynamicImage name={`img_${i}`} url={star()} position={[i * 15, 0]} size={[23, 23]} fit="contain" />
    ))}
  </Component>
);

/** Characters of the font for numbers of stars. `*` is displayed as ×. */
const STAR_FONT_CHARS = '0123456789*';
const starFont = Object.fromEntries(
  [...STAR_FONT_CHARS].map((char) => {
    const letter = outlinedText(char === '*' ? '×' : char, { size: 22, fill: color.gold, outlineWidth: 5 });
    return [char, svgImage(15, 28, letter, { topLeft: [-7.5, -14] })];
  }),
);

export const heroes = [
  <Stars name="C_Star" id="f6lkx2o" />,
  <Stars name="C_StarHero" id="bbmuxa8" />,
  <FontItem name="StarFont" fontSize={28} glyphs={starFont} />,
  <Component name="C_StarNum" id="dbn3x95" size={[66, 30]} blocksTouches={false}>
    <DynamicImage name="img_star" url={star()} size={[30, 30]} fit="contain" />
    <Text
      name="txt_num"
      font="ui://Common/StarFont"
      fontSize={28}
      valign="middle"
      position={[30, 1]}
      size={[40, 28]}
    />
  </Component>,

  /** Hero cell. */
  <Component name="C_HeroBox" id="k58gx3g" size={CELL_SIZE}>
    {/* Star design. Code always selects the new one. */}
    <StateController name="ver" states={['old', 'new']} selected={1} />
    <DynamicImage name="loader_quality" url="quality_1" size={[100, 104]} fit="fill" />
    <DynamicImage name="img_icon" position={[9, 7]} size={[82, 82]} fit="contain" />
    <CareerBadge />
    <Text name="title" {...style.hud} align="right" position={[36, 3]} size={[58, 26]} />
    <StarRow name="star" is="C_Star" show={{ ver: ['old'] }} />
    <StarRow name="star_hero" is="C_StarHero" show={{ ver: ['new'] }} />
    <SpecialHeroTag position={[70, 30]} />
  </Component>,

  /**
   * Hero slot. `free` slots have a button to add a hero, `empty` ones don't. In the states `selected` and
   * `incompatible`, a mark covers the hero.
   */
  <Component name="C_HeroBox2" id="sgydx5p" size={[110, 136]}>
    <StateController name="ctrl" states={['empty', 'hero', 'free', 'locked', 'selected', 'incompatible']} />
    <Image name="img_default" src={emptyCell()} position={[5, 0]} size={[100, 103.6]} />
    <Instance
      name="sp_item"
      is="C_HeroBox"
      position={[5, 0]}
      show={{ ctrl: ['hero', 'selected', 'incompatible'] }}
    />
    <Image
      name="imgAdd"
      src={squareButtonImage('confirm', 46, 'plus')}
      position={[32, 27]}
      show={{ ctrl: ['free'] }}
      touchable={false}
    />
    <Image
      name="imgLock"
      src={icon('locked', 46)}
      position={[32, 25]}
      show={{ ctrl: ['locked'] }}
      touchable={false}
    />
    <DynamicImage
      name="img_mask"
      position={[5, 0]}
      size={[100, 100]}
      fit="fill"
      show={{ ctrl: ['selected', 'incompatible'] }}
      touchable={false}
    />
    <Image
      name="img_sign"
      src={checkboxImage('checked')}
      position={[68, 62]}
      show={{ ctrl: ['selected'] }}
      touchable={false}
    />
    <Text
      name="lb_name"
      {...style.attribute}
      fontSize={18}
      align="center"
      position={[0, 108]}
      size={[110, 26]}
      autoSize="shrink"
      show={{ ctrl: ['hero', 'selected', 'incompatible'] }}
    />
    {/* At the bottom left, because the other corners show career and level. */}
    <NotificationBadge corner={[22, 84]} />
  </Component>,
  /** Slot of a team, which can be empty, locked or selected. Unused so far. */
  <Component name="C_HeroComp3" id="sjfu2c" size={CELL_SIZE}>
    <Image name="img_empty" src={emptyCell()} size={[100, 103.6]} />
    <Image name="imgAdd" src={squareButtonImage('confirm', 46, 'plus')} position={[27, 27]} />
    <Image name="imgLock" src={icon('locked', 46)} position={[27, 25]} />
    <Instance name="compHB" is="C_HeroBox" touchable={false} />
    <Shape name="imgMask" shape="rect" color="#1f174799" radius={18} size={CELL_SIZE} touchable={false} />
    <Image name="imgSelected" src={checkboxImage('checked')} position={[62, 60]} />
    <NotificationBadge name="imgRed" corner={[97, 8]} />
  </Component>,

  /** Elements on a hero card of 148 × 168. */
  <Component name="C_HeroAvatarComp" id="xjw7x5s" size={[148, 168]}>
    {/* Only one state so far. */}
    <StateController name="ctrl" states={['card']} />
    {/* Star design. Code always selects the new one. */}
    <StateController name="verCtrl" states={['new', 'old']} />
    <AnimationAnchor name="gp_hero" position={[74, 121]} />
    <DynamicImage name="img_banner" position={[62, 3]} size={[84, 31]} fit="fill" />
    <DynamicImage name="img_job" position={[-6, -8]} size={[44, 44]} fit="contain" />
    <Text name="lb_lv" {...style.hud} align="right" position={[60, 2]} size={[80, 28]} />
    <SpecialHeroTag position={[112, 38]} />
    <Instance
      name="comp_star"
      is="C_StarHero"
      position={[32.5, 122]}
      pivot={[0.5, 0]}
      constraints="center-center"
      touchable={false}
    />
  </Component>,

  /** Attribute of a hero as text. */
  <Component name="C_HeroComp0" id="sgyd9" size={[480, 30]}>
    <Text name="lb" {...style.body} valign="middle" size={[480, 30]} autoSize="height" />
  </Component>,
  /** Talent that a quality unlocks. Unused so far. */
  <Component name="C_HeroComp1" id="sgydx5a" size={[500, 36]}>
    <StateController name="ctrl" states={['locked', 'reached']} />
    <Image name="img_1" src={insetPanel()} size={[500, 36]} show={{ ctrl: ['locked'] }} />
    <Image name="img_2" src={lightPanel()} size={[500, 39]} show={{ ctrl: ['reached'] }} />
    <Text
      name="lb_telent"
      {...style.bodySecondary}
      leading={5}
      position={[44, 5]}
      size={[444, 26]}
      autoSize="height"
      stateChanges={{ ctrl: { reached: { color: color.text } } }}
    />
    <DynamicImage name="img_dot" position={[8, 3]} size={[30, 28]} fit="contain" />
  </Component>,
  /** Talent that a number of stars unlocks. */
  <Component name="C_HeroComp2" id="xnctx9e" size={[500, 36]}>
    <StateController name="ctrl" states={['locked', 'reached']} />
    <Text
      name="lb_telent"
      {...style.bodySecondary}
      leading={5}
      position={[44, 5]}
      size={[444, 26]}
      autoSize="height"
      stateChanges={{ ctrl: { reached: { color: color.text } } }}
    />
    <DynamicImage name="img_star" position={[8, 2]} size={[30, 30]} fit="contain" />
  </Component>,

  /** Tabs that filter heroes by career. */
  <Component name="C_HeroTab" id="k58gx3f" size={[612, 66]} blocksTouches={false}>
    <List name="tab" item="C_Tab1" layout="row" gap={[9, 0]} size={[612, 66]} />
  </Component>,

  <Component name="C_PowerNum" id="dsu0y" size={[128, 34]}>
    <Image name="img_background" src={powerBackground()} size={[128, 37]} constraints="width" />
    <Image name="img_swords" src={icon('crossed-swords', 30)} position={[5, 1]} />
    <Text
      name="txt_num"
      {...style.hudGold}
      position={[34, 0]}
      size={[88, 32]}
      autoSize="shrink"
      constraints="width"
    />
  </Component>,
  /** Player's profile picture with a frame and the level. */
  <Component name="C_HeadFrameComp" id="f6lk4s" size={[82, 82]}>
    <DynamicImage name="loader_frame" url={headFrame()} size={[82, 86]} fit="fill" />
    <DynamicImage name="loader_head" position={[8, 8]} size={[66, 66]} fit="fill" />
    <Image name="img_point" src={levelBackground()} position={[-4, 60]} size={[42, 27]} />
    <Text name="lb_level" {...style.hud} fontSize={18} position={[-4, 59]} size={[42, 27]} />
  </Component>,
];
