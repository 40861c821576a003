// How another player won a level: the fastest win, or the win with the lowest power.

import {
  Component,
  DynamicImage,
  Group,
  Image,
  Instance,
  List,
  StateController,
  Text,
} from '#screen/elements';
import { icon } from '../../uiKit/badges';
import { LightPanel } from '../../uiKit/components';
import { style } from '../../uiKit/text';

/**
 * Builds a card of a chosen width for one record, steered by three independent controllers.
 * `cntr_type` swaps the heading, `cntr_state` shows either the notice or the whole group
 * `gp_record`, and `cntr_star` decides how many stars appear inside that group. The order of the
 * names below matters: each star takes its visible states with `slice`, from its own index to the
 * end.
 */
const STAR_STATES = ['one', 'two', 'three'];

/**
 * The panel, the notice and the list follow `width`, but the other parts have fixed places. The
 * time box ends at 396 + 104 = 500, so a card narrower than that no longer contains it. The
 * heading's own text serves `fastest`, and `weakest` overrides it. In the star state `two`, stars
 * 0 and 1 show, and star 2 stays hidden because its slice holds just `three`.
 */
export const LevelRecord = ({ name, id, width }: { name: string; id?: string; width: number }) => (
  <Component name={name} id={id} size={[width, 262]}>
    <StateController name="cntr_type" states={['fastest', 'weakest']} />
    <StateController name="cntr_state" states={['empty', 'record']} />
    <StateController name="cntr_star" states={STAR_STATES} />
    <LightPanel position={[0, 0]} size={[width, 258]} />
    <Text
      name="txt_type"
      text="最快通关"
      {...style.heading}
      position={[18, 8]}
      size={[200, 34]}
      stateChanges={{ cntr_type: { weakest: { text: '最低战力通关' } } }}
    />
    <Text
      name="txt_empty"
      text="还没有通关记录"
      {...style.bodySecondary}
      align="center"
      position={[20, 120]}
      size={[width - 40, 30]}
      show={{ cntr_state: ['empty'] }}
    />
    <Group name="gp_record" show={{ cntr_state: ['record'] }}>
      <DynamicImage name="img_head" position={[24, 54]} size={[68, 68]} fit="fill" />
      <DynamicImage name="img_headF" position={[16, 46]} size={[84, 84]} fit="fill" />
      <Text name="txt_name" {...style.attribute} position={[114, 50]} size={[220, 32]} autoSize="shrink" />
      <Instance name="sp_power" is="Common/C_PowerNum" position={[114, 88]} />
      <Image name="img_watch" src={icon('stopwatch', 30)} position={[360, 52]} />
      <Text name="txt_time" {...style.attribute} position={[396, 50]} size={[104, 32]} />
      {[0, 1, 2].map((i) => (
        <Image
          name={`img_star${i}`}
          src="Common/ZhangJie-XingXing-Liang"
          position={[360 + i * 38, 88]}
          size={[36, 36]}
          // The second star is visible for two and three stars.
          show={{ cntr_star: STAR_STATES.slice(i) }}
        />
      ))}
      <List
        name="gp_list"
        item="Common/C_ItemB"
        layout="row"
        gap={[4, 0]}
        scroll="horizontal"
        position={[16, 144]}
        size={[width - 32, 108]}
      />
    </Group>
  </Component>
);
