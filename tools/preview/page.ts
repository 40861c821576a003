// Draws one component on an otherwise empty stage, as the command line asks.

import { startStage } from '../../src/engine/start';
import { addFirstFonts, setFontFamilies } from '../../src/engine/text/fonts';
import type { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIFactory } from '../../src/engine/ui/uiFactory';
import { UIList } from '../../src/engine/ui/uiList';
import { UIPackage } from '../../src/engine/ui/uiPackage';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { ByteReader } from '../../src/framework/base/bytes';
import { EnterFrameDispatcher } from '../../src/framework/base/enterFrameDispatcher';
import { ObjectUtils } from '../../src/framework/base/objectUtils';
import { LayerManager } from '../../src/framework/panels/layerManager';

interface Order {
  pkg: string;
  name: string;
  values: [string, string][];
}

async function loadPackages(file: string): Promise<void> {
  const response = await fetch(file);
  if (!response.ok) return;
  const reader = new ByteReader(ObjectUtils.ungzip(new Uint8Array(await response.arrayBuffer())));
  for (let left = reader.readShort(); left > 0; left--) {
    reader.readUTF();
    UIPackage.addPackage(JSON.parse(new TextDecoder().decode(reader.readBytes(reader.readInt()))));
  }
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
  else console.error(`${root.name || 'the component'} has neither a controller nor a child "${path}"`);
}

async function draw({ pkg, name, values }: Order): Promise<[number, number] | null> {
  const { stage } = LayerManager.instance;
  void AssetManager.instance;
  await startStage(stage, document.getElementById('game')!);
  stage.onFrame = (now) => EnterFrameDispatcher.instance.tick(now);
  await addFirstFonts(await (await fetch('/res/font/first.json')).json());
  setFontFamilies(await (await fetch('/res/font/slices.json')).json(), '/res/font/');
  await loadPackages('/res/login/uipkg.bin');
  await loadPackages('/res/ui/fguipkg.bin');
  const component = UIFactory.createObject(pkg, name);
  if (!component) return null;
  const whole = component.width >= 640 && component.height >= 1000;
  if (whole) component.setSize(stage.width, stage.height);
  const margin = whole ? 0 : 50;
  component.setXY(margin, margin);
  for (const [path, value] of values) apply(component, path, value);
  stage.addChild(component.node);
  return [component.width + 2 * margin, component.height + 2 * margin];
}

declare global {
  interface Window {
    drawPreview: typeof draw;
  }
}
window.drawPreview = draw;
