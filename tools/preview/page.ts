// Draws one component on an otherwise empty stage, as the command line asks.

import { ByteReader } from '../../src/base/bytes';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { ObjectUtils } from '../../src/base/objectUtils';
import type { Node } from '../../src/engine/display/node';
import { startStage } from '../../src/engine/start';
import { setRemainingFonts, setStartupFonts } from '../../src/engine/text/fonts';
import type { PackageData } from '../../src/engine/ui/format';
import type { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIFactory } from '../../src/engine/ui/uiFactory';
import { UIList } from '../../src/engine/ui/uiList';
import { UIPackage } from '../../src/engine/ui/uiPackage';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { install } from '../battle/install';
import { avatarNames, drawClips, loadAvatars } from './clips';
import { drawSkill } from './skills';

export interface Order {
  /** "RenameMain", or "Rename/RenameMain" where several packages have one. */
  name: string;
  values: [string, string][];
}
type Drawn =
  | { error: string }
  | { pkg: string; name: string; size: [number, number] }
  /** A skill is not drawn on the stage: `picture` is the address of a picture of its own. */
  | { pkg: string; name: string; picture: string };

/** All components as "Package/Component". */
const components: string[] = [];

async function loadPackages(file: string): Promise<void> {
  const response = await fetch(file);
  const reader = new ByteReader(ObjectUtils.ungzip(new Uint8Array(await response.arrayBuffer())));
  for (let left = reader.readShort(); left > 0; left--) {
    const name = reader.readUTF();
    const data = JSON.parse(new TextDecoder().decode(reader.readBytes(reader.readInt()))) as PackageData;
    UIPackage.addPackage(data);
    for (const item of data.items) if (item.type === 'component') components.push(`${name}/${item.name}`);
  }
}

/** Tables and scripts, for skills. */
async function loadRules(): Promise<void> {
  const read = async (file: string): Promise<any> => {
    const response = await fetch(`/res/${file}`);
    return JSON.parse(
      new TextDecoder().decode(ObjectUtils.ungzip(new Uint8Array(await response.arrayBuffer()))),
    );
  };
  install({
    tables: await read('config.data'),
    scripts: Object.fromEntries(await read('battle/battlecfg.data')),
  });
}

function findComponent(name: string): { found: string } | { error: string } {
  const fits = components.filter((each) => each === name || each.endsWith(`/${name}`));
  if (fits.length === 1) return { found: fits[0] };
  if (fits.length > 1) return { error: `name one of ${fits.join(', ')}` };
  const part = name.split('/').at(-1)!.toLowerCase().slice(0, 6);
  const near = [...components, ...avatarNames()].filter((each) => each.toLowerCase().includes(part));
  const hint = near.length > 0 ? `; there is ${near.slice(0, 12).join(', ')}` : '';
  return { error: `no component, figure or effect "${name}" is drawn yet${hint}` };
}

/** "c1=1" turns a page, "list=5" fills a list, anything else is a text or picture; "a.b" reaches into children. */
function apply(root: UIComponent, path: string, value: string): void {
  const names = path.split('.');
  const last = names.pop()!;
  const owner = names.reduce<any>((object, name) => object?.getChild?.(name), root) as UIComponent | null;
  const controller = owner?.getController(last);
  const child = owner?.getChild(last);
  if (controller) {
    if (/^\d+$/.test(value)) controller.selectedIndex = Number(value);
    else controller.selectedPage = value;
  } else if (child instanceof UIList) child.numItems = Number(value);
  else if (child && 'value' in child && /^[\d.]+$/.test(value))
    (child as { value: number }).value = Number(value);
  else if (child && /^(ui:|res\/)/.test(value)) child.icon = value;
  else if (child) child.text = value;
  else {
    const there = owner?.children.map(({ name }) => name).filter((name) => !/^n\d+$/.test(name)) ?? [];
    console.error(`there is neither a controller nor a child "${path}"; children: ${there.join(', ')}`);
  }
}

async function start(): Promise<void> {
  const { stage } = LayerManager.instance;
  void AssetManager.instance;
  await startStage(stage, document.getElementById('game')!);
  stage.onFrame = (now) => EnterFrameDispatcher.instance.tick(now);
  const table = async (name: string): Promise<any> => (await fetch(`/res/font/${name}.json`)).json();
  await setStartupFonts(
    await table('first'),
    async (file, face) => face(new Uint8Array(await (await fetch(`/res/font/${file}`)).arrayBuffer())),
    () => {},
  );
  setRemainingFonts(await table('others'));
  await loadPackages('/res/login/uipkg.bin');
  await loadPackages('/res/ui/fguipkg.bin');
  await loadPackages('/res/ui/screens.bin');
  await loadPackages('/.cache/unopened/screens.bin');
  await loadAvatars();
  await loadRules();
}
const started = start();

let shown: UIComponent | null = null;
let shownClips: Node | null = null;

async function draw({ name, values }: Order): Promise<Drawn> {
  await started;
  const { stage } = LayerManager.instance;
  if (/^\d+$/.test(name)) {
    const picture = await drawSkill(Number(name));
    return picture ? { pkg: 'skills', name, picture } : { error: `there is no skill ${name}` };
  }
  const clips = drawClips(name, values.find(([key]) => key === 'clip')?.[1]);
  if (clips && 'error' in clips) return clips;
  if (clips) {
    shownClips?.removeFromParent();
    shownClips = stage.addChild(clips.node);
    return { pkg: 'clips', name, size: [stage.width, clips.height] };
  }
  const search = findComponent(name);
  if ('error' in search) return search;
  const [pkg, component] = search.found.split('/');
  shown?.dispose();
  shown = UIFactory.createObject(pkg, component)!;
  const whole = shown.width >= 640 && shown.height >= 1000;
  if (whole) shown.setSize(stage.width, stage.height);
  const margin = whole ? 0 : 50;
  shown.setXY(margin, margin);
  for (const [path, value] of values) apply(shown, path, value);
  stage.addChild(shown.node);
  return { pkg, name: component, size: [shown.width + 2 * margin, shown.height + 2 * margin] };
}

declare global {
  interface Window {
    drawPreview: typeof draw;
  }
}
window.drawPreview = draw;
