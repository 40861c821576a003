import {
  Clip,
  Component,
  DynamicImage,
  Group,
  Image,
  Input,
  Instance,
  List,
  Package,
  RichText,
  Shape,
  StateController,
  Text,
  Transition,
} from '#screen/elements';
import { BLUE, GREEN, RED, rect } from '../shapes';

export default (
  <Package name="Lobby" id="lobby000">
    <Component name="LobbyMain" size={[640, 1136]} scroll="vertical">
      <StateController name="state" states={['closed', 'open', 'full']} selected={1} />
      <StateController name="tab" states={2} />
      <Transition
        name="enter"
        autoPlay={{ repeat: 1 }}
        steps={[{ startMs: 0, target: 'txt_title', prop: 'alpha', from: 0, to: 1, ms: 200 }]}
      />
      <Image
        name="img_back"
        src={rect([640, 64], '#0f0', [0, 0, 640, 64], { file: 'fguibg/back.jpg', pixelRatio: 1 })}
      />
      <Image
        name="img_own"
        src={rect([8, 8], '#f0f', [0, 0, 8, 8], { tile: true })}
        position={[3, 4]}
        scale={2}
      />
      <Image name="img_shared" src={GREEN} visible={false} show={{ state: ['open', 'full'], tab: [1] }} />
      <Text
        name="txt_title"
        text="Hello"
        color="#123456"
        fontSize={24}
        outline={{ width: 2, color: '#fff' }}
        position={[10, 20]}
        size={[200, 30]}
        stateChanges={{
          state: {
            open: { position: [10, 40], color: '#ff0000', outline: '#000', text: 'Open' },
            full: { fontSize: 30, size: [220, 36], touchable: false },
          },
          tab: { 1: { alpha: 0.5, scale: [2, 2] } },
        }}
        tween={{ ms: 200, ease: 'quadOut' }}
        constraints={['width', { to: 'img_back', kinds: ['top-bottom'] }]}
      />
      <Group name="group_more" layout="row" gap={5}>
        <RichText name="txt_more" text="[b]more[/b]" size={[90, 20]} grayed touchable={false} />
        <Shape name="line" shape="rect" color="#fff" size={[90, 2]} />
      </Group>
      <Input name="input" size={[90, 20]} />
      <DynamicImage
        name="icon"
        url="Common/job_1"
        size={[50, 50]}
        stateChanges={{ tab: { 1: { icon: BLUE } } }}
      />
      <Clip
        name="blink"
        src="Common/blink"
        stateChanges={{ state: { open: { clip: { frame: 1, playing: false } } } }}
      />
      <Instance name="btn_ok" is="Common/Key" title="Go" icon={RED} set={{ button: 1 }} position={[5, 6]} />
      <Instance name="bar" is="Common/Bar" value={3} max={4} />
      <Instance name="btn_login" is="Login/LoginKey" />
      <List
        name="list"
        item="Row"
        layout="column"
        size={[300, 200]}
        scroll={{ direction: 'vertical', snap: 'item' }}
        cells={[{ title: 'first', icon: GREEN }, { item: 'Common/Key' }]}
      />
    </Component>
    <Component name="Row" size={[300, 40]}>
      <Text name="title" size={[100, 40]} />
      <DynamicImage name="icon" size={[40, 40]} />
    </Component>
  </Package>
);
