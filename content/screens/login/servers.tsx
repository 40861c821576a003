// Server selection: groups on the left, their servers on the right.

import { Component, Image, Instance, List, StateController, Text } from '#screen/elements';
import { OUTLINE_COLOR, svgImage } from '../../art/svg';
import { tag } from '../../uiKit/badges';
import { tabBackground } from '../../uiKit/buttonImages';
import { insetPanel, lightPanel, panel } from '../../uiKit/panels';
import { RIBBON_TAIL, ribbon } from '../../uiKit/ribbon';
import { style } from '../../uiKit/text';

export const SERVER_STATES = ['maintenance', 'free', 'busy', 'full'];
export const DEFAULT_SERVER_STATE = SERVER_STATES.indexOf('free');

const stateIcon = (fill: string, path: string) =>
  svgImage(
    18,
    18,
    `<path d="${path}" fill="${fill}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>`,
  );
/** Not only the colours differ, but also the shapes, for colour-blind players: bar, circle, triangle and square. */
const STATE_ICONS = {
  maintenance: stateIcon('#8f8aa8', 'M2 5.5 H16 V12.5 H2Z'),
  free: stateIcon('#7fe05a', 'M1.5 9 A7.5 7.5 0 0 1 16.5 9 A7.5 7.5 0 0 1 1.5 9Z'),
  busy: stateIcon('#ffb23e', 'M9 1.5 L16.5 15.5 H1.5Z'),
  full: stateIcon('#ff6a5e', 'M2 2 H16 V16 H2Z'),
};
/** Properties of an image with the icon for the state of `controller`, which has the states `SERVER_STATES`. */
export const serverStateIcon = (controller: string) => ({
  src: STATE_ICONS.free,
  stateChanges: {
    [controller]: {
      maintenance: { icon: STATE_ICONS.maintenance },
      busy: { icon: STATE_ICONS.busy },
      full: { icon: STATE_ICONS.full },
    },
  },
});

export const serverSelection = [
  <Component name="C_LoginPanelTitle" id="igrex6f" size={[280 + 2 * RIBBON_TAIL, 80]}>
    <Image name="img_ribbon" src={ribbon('red')} size={[280 + 2 * RIBBON_TAIL, 80]} />
    <Text name="title" text="选择区服" {...style.ribbon} position={[RIBBON_TAIL, 2]} size={[280, 58]} />
  </Component>,
  <Component name="C_LoginPanelBg" id="igrex6d" size={[588, 760]}>
    <Image name="img_panel" src={panel()} size={[588, 768]} constraints={['width', 'height']} />
    <Instance name="comp_title" is="C_LoginPanelTitle" position={[128, -34]} constraints="center-center" />
    <Instance name="btn_close" is="CloseButton" position={[536, -20]} constraints="right-right" />
  </Component>,

  /** Dialog with two lists: server groups, and the servers of the selected group. */
  <Component name="SelectServerPanelSkin" id="tgclv" size={[588, 760]}>
    <Instance name="comp_panelbg" is="C_LoginPanelBg" />
    <Image name="img_inset" src={insetPanel()} position={[30, 52]} size={[156, 664]} />
    <List
      name="gp_list0"
      item="Button1"
      layout="column"
      gap={[0, 8]}
      position={[40, 62]}
      size={[136, 644]}
      scroll="vertical"
    />
    <List
      name="gp_list1"
      item="Button2"
      layout="column"
      gap={[0, 8]}
      position={[196, 56]}
      size={[358, 656]}
      scroll="vertical"
    />
  </Component>,
  /** Server group. */
  <Component name="Button1" id="tgclw" size={[136, 56]} button={{ mode: 'radio' }}>
    <StateController name="button" states={['up', 'down']} />
    <Image name="img_off" src={tabBackground('normal')} size={[136, 54]} show={{ button: ['up'] }} />
    <Image name="img_on" src={tabBackground('selected')} size={[136, 56]} show={{ button: ['down'] }} />
    <Text name="lbl_zone" {...style.tab} fontSize={22} size={[136, 52]} autoSize="shrink" />
  </Component>,
  /** Server with its state. A tag marks the current one. */
  <Component name="Button2" id="tgclx" size={[358, 64]} button>
    <StateController name="c1" states={SERVER_STATES} selected={DEFAULT_SERVER_STATE} />
    <Image name="img_card" src={lightPanel()} size={[358, 67]} />
    <Image name="img_light" {...serverStateIcon('c1')} position={[18, 22]} />
    <Text
      name="lbl_info"
      {...style.heading}
      fontSize={23}
      align="left"
      position={[48, -2]}
      size={[156, 64]}
      autoSize="shrink"
    />
    <Image name="img_current" src={tag('当前', 'confirm')} position={[208, 16]} visible={false} />
    <Text
      name="txt_state"
      text="流畅"
      {...style.bodySecondary}
      weight={700}
      align="right"
      valign="middle"
      position={[260, -2]}
      size={[80, 64]}
      stateChanges={{
        c1: {
          maintenance: { text: '维护' },
          busy: { text: '繁忙', color: '#d9790b' },
          full: { text: '爆满', color: '#d9304a' },
        },
      }}
    />
  </Component>,
];
