// Browser side of the preview: renders a component, animation or skill on an empty stage.

import { ByteReader } from '../../src/base/bytes';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { ObjectUtils } from '../../src/base/objectUtils';
import type { SkillScript } from '../../src/battle/core/timeline/timelinePlayer';
import { startStage } from '../../src/engine/start';
import { areFontsLoading, setRemainingFonts, setStartupFonts } from '../../src/engine/text/fonts';
import type { PackageData } from '../../src/engine/ui/format';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIFactory } from '../../src/engine/ui/uiFactory';
import { UIList } from '../../src/engine/ui/uiList';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { UIPackage } from '../../src/engine/ui/uiPackage';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { installContent } from '../battle/install';
import { drawClips, listAvatarNames, loadAvatars } from './clips';
import { drawSkill } from './skills';

export interface PreviewRequest {
  /** Component, as "RenameMain" or "Rename/RenameMain", character or skill ID. */
  name: string;
  /** Pairs of a controller or child and its value, see `applyValue`. */
  values: [string, string][];
}
type PreviewResult =
  | { error: string }
  | { pkg: string; name: string; size: [number, number] }
  /** Skills aren't displayed on the stage: `image` is a data URL. */
  | { pkg: string; name: string; image: string };

/** All components as "Package/Component". */
const components: string[] = [];

async function fetchBytes(file: string): Promise<Uint8Array<ArrayBuffer>> {
  const response = await fetch(file);
  return new Uint8Array(await response.arrayBuffer());
}

/** Loads a file with UI packages: their number, then the name and the length of each, followed by JSON. */
async function loadPackages(file: string): Promise<void> {
  const reader = new ByteReader(ObjectUtils.ungzip(await fetchBytes(file)));
  for (let remaining = reader.readShort(); remaining > 0; remaining--) {
    const name = reader.readUTF();
    const data = JSON.parse(new TextDecoder().decode(reader.readBytes(reader.readInt()))) as PackageData;
    UIPackage.addPackage(data);
    for (const item of data.items) if (item.type === 'component') components.push(`${name}/${item.name}`);
  }
}

/** Loads the game data that skills need. */
async function loadTablesAndScripts(): Promise<void> {
  const fetchGzipJson = async <T>(file: string): Promise<T> =>
    JSON.parse(new TextDecoder().decode(ObjectUtils.ungzip(await fetchBytes(`/res/${file}`))));
  installContent({
    tables: await fetchGzipJson('config.data'),
    scripts: Object.fromEntries(await fetchGzipJson<[string, SkillScript][]>('battle/battlecfg.data')),
  });
}

/** Returns the full name of a component, or an error that suggests similar names. */
function findComponent(name: string): { componentPath: string } | { error: string } {
  const matches = components.filter((candidate) => candidate === name || candidate.endsWith(`/${name}`));
  if (matches.length === 1) return { componentPath: matches[0] };
  if (matches.length > 1) return { error: `"${name}" is ambiguous: ${matches.join(', ')}` };
  // Names that contain the first characters are probably meant.
  const prefix = name.split('/').at(-1)!.toLowerCase().slice(0, 6);
  const similarNames = [...components, ...listAvatarNames()].filter((candidate) =>
    candidate.toLowerCase().includes(prefix),
  );
  const hint = similarNames.length > 0 ? `; there is ${similarNames.slice(0, 12).join(', ')}` : '';
  return { error: `no component, character or effect "${name}" is drawn yet${hint}` };
}

/**
 * Applies an argument: "c1=1" selects a state, "list=5" fills a list, others set a text or icon. "a.b" is a nested
 * child.
 */
function applyValue(root: UIComponent, path: string, value: string): void {
  const parentNames = path.split('.');
  const name = parentNames.pop()!;
  let parent: UIComponent | null = root;
  for (const parentName of parentNames) {
    const component: UIObject | null | undefined = parent?.getChild(parentName);
    parent = component instanceof UIComponent ? component : null;
  }
  const controller = parent?.getController(name);
  if (controller) {
    if (/^\d+$/.test(value)) controller.selectedIndex = Number(value);
    else controller.selectedState = value;
    return;
  }
  const child = parent?.getChild(name);
  if (!child) {
    const childNames = parent?.children.map((other) => other.name) ?? [];
    // Leave out unnamed children, which the build names "n0", "n1" and so on.
    const knownNames = childNames.filter((childName) => !/^n\d+$/.test(childName));
    console.error(`no controller or child is named "${path}"; children: ${knownNames.join(', ')}`);
    return;
  }
  // Progress bars and sliders have a value.
  const takesNumber = 'value' in child && /^[\d.]+$/.test(value);
  if (child instanceof UIList) child.numItems = Number(value);
  else if (takesNumber) (child as { value: number }).value = Number(value);
  else if (/^(ui:|res\/)/.test(value)) child.icon = value;
  else child.text = value;
}

/** Starts the engine, and loads fonts, UI packages, animations and battle rules. */
async function start(): Promise<void> {
  const { stage } = LayerManager.instance;
  // Creates the asset manager, which registers itself as the loader of textures.
  void AssetManager.instance;
  await startStage(stage, document.getElementById('game')!);
  stage.onFrame = (now) => EnterFrameDispatcher.instance.tick(now);
  const fetchFontConfig = async <T>(name: string): Promise<T> => {
    const response = await fetch(`/res/font/${name}.json`);
    return response.json();
  };
  await setStartupFonts(
    await fetchFontConfig('first'),
    async (file, createFace) => createFace(await fetchBytes(`/res/font/${file}`)),
    // The remaining fonts follow below, without a request.
    () => {},
  );
  setRemainingFonts(await fetchFontConfig('others'));
  await loadPackages('/res/login/uipkg.bin');
  await loadPackages('/res/ui/fguipkg.bin');
  await loadPackages('/res/ui/screens.bin');
  // Screens that no button opens yet aren't part of the game's files.
  await loadPackages('/.cache/unshipped/screens.bin');
  await loadAvatars();
  await loadTablesAndScripts();
}
const startPromise = start();

/** Removes the previous component or animation from the stage. */
let clearStage = (): void => {};

/** Draws a skill, an animation or a component. Numbers are skill IDs. */
async function draw({ name, values }: PreviewRequest): Promise<PreviewResult> {
  await startPromise;
  const { stage } = LayerManager.instance;
  if (/^\d+$/.test(name)) {
    const image = await drawSkill(Number(name));
    return image ? { pkg: 'skills', name, image } : { error: `there is no skill ${name}` };
  }
  const [, requestedClip] = values.find(([key]) => key === 'clip') ?? [];
  const clips = drawClips(name, requestedClip);
  if (clips && 'error' in clips) return clips;
  if (clips) {
    clearStage();
    stage.addChild(clips.node);
    clearStage = () => void clips.node.removeFromParent();
    return { pkg: 'clips', name, size: [stage.width, clips.height] };
  }
  const searchResult = findComponent(name);
  if ('error' in searchResult) return searchResult;
  const [pkg, component] = searchResult.componentPath.split('/');
  clearStage();
  const root = UIFactory.createObject(pkg, component)!;
  clearStage = () => root.dispose();
  // Screens fill the stage like in the game. Smaller components get a margin.
  const isFullScreen = root.width >= 640 && root.height >= 1000;
  if (isFullScreen) root.setSize(stage.width, stage.height);
  const margin = isFullScreen ? 0 : 50;
  root.setXY(margin, margin);
  for (const [path, value] of values) applyValue(root, path, value);
  stage.addChild(root.node);
  return { pkg, name: component, size: [root.width + 2 * margin, root.height + 2 * margin] };
}

declare global {
  interface Window {
    drawPreview: typeof draw;
    isLoading(): boolean;
  }
}
window.drawPreview = draw;
window.isLoading = () => AssetManager.instance.isLoading || areFontsLoading();
