// A gem closely, beside those that are worn in its place.

import { Component, Controller, Image, List, Loader, Package, Text, Use } from '#screen/elements';
import { PushButton, SquareButton } from '../kit/buttons';
import { emptyCell } from '../kit/frames';
import { tag } from '../kit/marks';
import { Card, Heading } from '../kit/parts';
import { style } from '../kit/text';
import { RedPoint } from './common/parts';

const [WIDTH, HEIGHT] = [560, 800];
const ROW = { width: 512, height: 66 };

export default (
  <Package name="GemTips" id="gesxz5vw">
    <PushButton name="GemTipButton" id="r1817" kind="main" size={[200, 64]}>
      <RedPoint name="comp_red" corner={[200, 0]} />
    </PushButton>
    <PushButton name="WashButton" kind="second" size={[200, 64]} title="洗炼" />
    <SquareButton name="LockButton" kind="second" picture="unlocked" />
    <SquareButton name="UnlockButton" kind="second" picture="locked" />
    <Component name="GemTipsWearComp" id="r181b" size={[ROW.width, ROW.height]}>
      <Controller name="ctrl" pages={['empty', 'gem']} />
      <Card at={[0, 0]} size={[ROW.width, ROW.height - 4]} />
      <Image name="img_none" src={emptyCell()} at={[10, 6]} size={[48, 50]} show={{ ctrl: [0] }} />
      <Use
        name="comp_gem"
        is="Common/C_GemBox"
        at={[10, 5]}
        scale={0.5}
        show={{ ctrl: [1] }}
        touchable={false}
      />
      <Text
        name="txt_none"
        text="空的宝石槽"
        {...style.bodySoft}
        valign="middle"
        at={[74, 4]}
        size={[426, 54]}
        show={{ ctrl: [0] }}
      />
      <Text
        name="txt_effect"
        {...style.body}
        fontSize={18}
        leading={4}
        valign="middle"
        at={[74, 4]}
        size={[426, 54]}
        autoSize="shrink"
        show={{ ctrl: [1] }}
      />
    </Component>

    <Component name="GemTipsMain" id="r1810" size={[WIDTH, HEIGHT]}>
      <Controller name="lockCtrl" pages={['free', 'locked']} />
      <Controller name="showCtrl" pages={['bag', 'other']} />
      <Loader name="loader_bg" size={[WIDTH, HEIGHT]} fit="fill" />
      <Use name="comp_gem" is="Common/C_GemBox" at={[24, 24]} touchable={false} />
      <Text name="txt_name" {...style.name} fontSize={28} at={[144, 20]} size={[300, 40]} autoSize="shrink" />
      <Text name="txt_quality" {...style.dense} align="left" at={[144, 64]} size={[200, 28]} />
      <Text
        name="txt_valid"
        {...style.dense}
        align="left"
        at={[144, 94]}
        size={[300, 28]}
        autoSize="shrink"
      />
      <Use name="btn_lock" is="LockButton" at={[478, 70]} show={{ lockCtrl: [0], showCtrl: [0] }} />
      <Use name="btn_unlock" is="UnlockButton" at={[478, 70]} show={{ lockCtrl: [1], showCtrl: [0] }} />
      <Use name="btn_close" is="Common/ButtonClose" at={[WIDTH - 48, -18]} />
      <Text name="txt_title" text="宝石效果" {...style.attribute} at={[28, 158]} size={[200, 30]} />
      <Text name="txt_desc" {...style.body} at={[28, 192]} size={[504, 62]} autoSize="shrink" />
      <Heading text="已镶嵌" at={[28, 262]} width={504} />
      <List
        name="list_wear"
        item="GemTipsWearComp"
        layout="column"
        gap={[0, 4]}
        at={[24, 304]}
        size={[ROW.width, 350]}
      />
      <Image
        name="img_replace"
        src={tag('请选择要替换的宝石', 'danger', 22)}
        at={[170, 262]}
        visible={false}
      />
      <Use name="btn_wash" is="WashButton" at={[50, 692]} show={{ showCtrl: [0] }} />
      <Use name="btn_use" is="GemTipButton" title="镶嵌" at={[310, 692]} show={{ showCtrl: [0] }} />
    </Component>
  </Package>
);
