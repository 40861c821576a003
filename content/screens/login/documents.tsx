// Texts before the login: announcements, agreements, age notice.

import { Component, Image, Instance, List, Text } from '#screen/elements';
import type { Vec2 } from '../../../src/engine/ui/format';
import { PushButton, SquareButton, TabButton } from '../../uiKit/buttons';
import { InsetPanel, ScrollText, TitleRibbon } from '../../uiKit/components';
import { lightPanel, panel } from '../../uiKit/panels';
import { RIBBON_OUTLINE, RIBBON_TAIL, ribbon } from '../../uiKit/ribbon';
import { style } from '../../uiKit/text';

const WIDTH = 588;

/** The login package loads before the shared one, so it has its own frame. */
const DocumentPanel = ({ size: [width, height], title }: { size: Vec2; title: string }) => [
  <Image name="img_panel" src={panel()} size={[width, height + 8]} />,
  <TitleRibbon text={title} position={[(width - 280) / 2, -32]} width={280} />,
  <Instance name="btn_close" is="CloseButton" position={[width - 52, -20]} />,
];

export const documents = [
  <SquareButton name="CloseButton" />,
  <PushButton name="AgreeButton" kind="primary" size={[210, 64]} title="同意" />,
  <PushButton name="RefuseButton" kind="secondary" size={[210, 64]} title="不同意" />,
  <TabButton name="C_ButtonP5" id="950wx7e" />,
  <ScrollText name="C_ScrollText" id="950wx7c" size={[440, 560]} />,

  <Component name="GameNoticePanelSkin" id="950wx7i" size={[WIDTH, 820]}>
    <DocumentPanel size={[WIDTH, 820]} title="公告" />
    <List
      name="list_tab"
      item="C_ButtonP5"
      layout="row"
      gap={[8, 0]}
      position={[34, 46]}
      size={[520, 58]}
      align="center"
      overflow="hidden"
    />
    <InsetPanel position={[34, 112]} size={[520, 664]} />
    <Instance name="txt_content" is="C_ScrollText" position={[74, 128]} size={[440, 632]} />
  </Component>,

  <Component name="LoginAgeSkin" id="hcapx81" size={[WIDTH, 760]}>
    <DocumentPanel size={[WIDTH, 760]} title="适龄提示" />
    <InsetPanel position={[34, 52]} size={[520, 664]} />
    <Instance name="txt_content" is="C_ScrollText" position={[74, 70]} size={[440, 628]} />
  </Component>,

  /** User agreement or privacy policy. Only the title of the current one is visible. */
  <Component name="LoginProtocolSkin" id="jqfgx7j" size={[WIDTH, 880]}>
    <Image name="img_panel" src={panel()} size={[WIDTH, 888]} />
    <Image
      name="img_ribbon"
      src={ribbon('red')}
      position={[154 - RIBBON_TAIL - RIBBON_OUTLINE, -35]}
      size={[280 + 2 * (RIBBON_TAIL + RIBBON_OUTLINE), 80]}
    />
    <Text name="img_titlec0" text="用户协议" {...style.ribbon} position={[154, -32]} size={[280, 58]} />
    <Text
      name="img_titlec1"
      text="隐私政策"
      {...style.ribbon}
      position={[154, -32]}
      size={[280, 58]}
      visible={false}
    />
    <InsetPanel position={[34, 52]} size={[520, 784]} />
    <Instance name="txt_content" is="C_ScrollText" position={[76, 70]} size={[436, 748]} />
    <Instance name="btn_close" is="CloseButton" position={[536, -20]} />
  </Component>,

  <Component name="LoginSelectProtocolSkin" id="jqfgx7o" size={[560, 350]}>
    <DocumentPanel size={[560, 350]} title="温馨提示" />
    <Text
      name="txt_desc"
      text="进入游戏前，请阅读并同意以下内容："
      {...style.body}
      position={[50, 66]}
      size={[460, 40]}
      align="center"
    />
    <Instance name="img0" is="DocumentLink" title="《用户协议》" position={[60, 124]} />
    <Instance name="img1" is="DocumentLink" title="《隐私政策》" position={[290, 124]} />
    <Instance name="btn_disagree" is="RefuseButton" position={[60, 234]} />
    <Instance name="btn_agree" is="AgreeButton" position={[290, 234]} />
  </Component>,
  <Component name="DocumentLink" size={[210, 64]} button>
    <Image name="img_card" src={lightPanel()} size={[210, 67]} />
    <Text name="title" {...style.heading} fontSize={22} align="center" position={[0, -2]} size={[210, 64]} />
  </Component>,
];
