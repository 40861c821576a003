// Converts screens (content/screens/*.tsx) to UI packages.

import path from 'node:path';
import type { ItemElement, ScreenElement, SvgImage } from '../../content/jsx/elements';
import type {
  ControllerData,
  ImageItem,
  ItemData,
  PackageData,
  SpriteData,
} from '../../src/engine/ui/format';
import { type PackedImages, packAtlas } from './atlas';
import { createComponentItem, createControllerData } from './components';
import { createDisplayedImageFinder, type ScreenPackage, type UnpackedItem } from './displayedImages';
import { hashImage, type Raster, rasterize } from './images';
import { loadModules } from './modules';
import { CONTENT_DIR, hashOf, UNSHIPPED_DIR } from './paths';
import { ContentErrors } from './report';
import { listInputFiles } from './stepFiles';

/** Packages that are displayed before the shared one has loaded. They contain all images that they use. */
export const TITLE_SCREEN_PACKAGES = ['Login', 'Confirm'];
/** Packages of screens that no button opens yet. Only tests load them, so they aren't shipped. */
export const UNSHIPPED_PACKAGES = ['EquipSmithing', 'HeroInfo', 'LevelAward', 'PlayerInfo', 'Summon'];
const SHARED_PACKAGE = 'Common';
// The images that the lobby and the first battle display from the shared package are in separate atlas pages, so that
// each of them loads only what it needs.
const LOBBY_PACKAGES = ['Lobby', 'Challenge'];
const BATTLE_PACKAGES = ['Guide', 'BattleCore', 'BattleUI'];
/** Names of shared images that code displays on hero cards. They are needed in the first battle. */
const HERO_CARD_IMAGES = /^(job|bannerc|Star)_/;

const isUnshipped = (name: string): boolean => UNSHIPPED_PACKAGES.includes(name);

interface UsedImage {
  image: SvgImage;
  /** Names of the packages that display the image. */
  packages: Set<string>;
  /** Set if screens can refer to the image by name. */
  item?: { pkg: string; id: string; name: string };
}

/** Shared state of the conversion of all packages. */
export class ScreenContext {
  readonly errors = new ContentErrors();
  /** "Package/Component" → ui:// URL. */
  readonly urls = new Map<string, string>();
  /** Controllers of each component, by ui:// URL. */
  readonly controllers = new Map<string, ControllerData[]>();
  /** Images by hash. */
  readonly images = new Map<string, UsedImage>();
  /** Package → hashes of images that must be in its own atlas, even if another package has the same image. */
  readonly packageImages = new Map<string, Set<string>>();

  /** Returns the URL of an item. References without a package are within `pkg`. */
  resolveReference(ref: string, pkg: string, source: ScreenElement['source']): string {
    if (ref.startsWith('ui://')) return ref;
    const url = this.urls.get(ref.includes('/') ? ref : `${pkg}/${ref}`);
    if (!url) this.errors.add(`"${ref}" doesn't exist`, source);
    else if (isUnshipped(ref.split('/')[0]) && !isUnshipped(pkg))
      this.errors.add(`"${ref}" is in a package that isn't shipped`, source);
    return url ?? '';
  }

  /**
   * Registers an image. Returns a placeholder for its URL, which is known after packing: "image:", its hash, and the
   * package that displays it. For the name or URL of an image, returns its URL.
   */
  addImage(image: SvgImage | string, pkg: string, source: ScreenElement['source']): string {
    if (typeof image === 'string') return image === '' ? '' : this.resolveReference(image, pkg, source);
    if (image?.kind !== 'svgImage' || !image.svg) {
      this.errors.add('an image has no drawing', source);
      return '';
    }
    const hash = hashImage(image);
    const entry = this.images.get(hash) ?? { image, packages: new Set() };
    entry.packages.add(pkg);
    this.images.set(hash, entry);
    return `image:${hash}:${pkg}`;
  }

  /** Registers the images of several properties, and returns their placeholders. Leaves out missing images. */
  addImages<Key extends string>(
    images: Record<Key, SvgImage | string | undefined>,
    pkg: string,
    source: ScreenElement['source'],
  ): Partial<Record<Key, string>> {
    const urls: Partial<Record<Key, string>> = {};
    for (const key in images)
      if (images[key] !== undefined) urls[key] = this.addImage(images[key], pkg, source);
    return urls;
  }

  /** Registers a named image, frame or glyph, which must be in the package's own atlas. Returns its hash. */
  addPackageImage(image: SvgImage, pkg: string, source: ScreenElement['source']): string {
    if (!this.addImage(image, pkg, source)) return '';
    const hash = hashImage(image);
    const hashes = this.packageImages.get(pkg) ?? new Set();
    this.packageImages.set(pkg, hashes.add(hash));
    return hash;
  }
}

/** Converts all screens of a folder. Throws if the content has errors. */
export async function buildScreens(folder = path.join(CONTENT_DIR, 'screens')): Promise<PackageData[]> {
  const modules = await loadModules<ScreenModule>(listInputFiles(folder, /^[A-Z]\w*\.tsx$/));
  const context = new ScreenContext();
  const screenPackages = collectPackages(context, modules);
  // Convert unshipped packages last, so that they don't affect the output of the others.
  screenPackages.sort((a, b) => Number(isUnshipped(a.name)) - Number(isUnshipped(b.name)));
  for (const screenPackage of screenPackages) registerItems(context, screenPackage);
  for (const screenPackage of screenPackages) convertPackage(context, screenPackage);
  context.errors.throwIfAny();
  return assemblePackages(context, screenPackages);
}

interface ScreenModule {
  default?: ScreenElement;
}
/** Returns the package of each screen file, and checks their names and IDs. */
function collectPackages(context: ScreenContext, modules: Map<string, ScreenModule>): ScreenPackage[] {
  const screenPackages: ScreenPackage[] = [];
  for (const [file, module] of modules) {
    const pkg = module.default;
    const name = path.basename(file, '.tsx');
    if (pkg?.kind !== 'package') {
      context.errors.add('the default export must be a <Package>', { fileName: file, lineNumber: 1 });
      continue;
    }
    if (pkg.props.name !== name)
      context.errors.add(`the package "${pkg.props.name}" must be in ${pkg.props.name}.tsx`, pkg.source);
    const { id } = pkg.props;
    if (!/^[0-9a-z]{8}$/.test(id)) context.errors.add('package IDs must match [0-9a-z]{8}', pkg.source);
    const duplicate = screenPackages.find((screenPackage) => screenPackage.id === id);
    if (duplicate) context.errors.add(`duplicate ID ${id}, also used by ${duplicate.name}`, pkg.source);
    screenPackages.push({ element: pkg, name, id, items: [] });
  }
  return screenPackages;
}

/** Registers the URLs of all items. Must run before the conversion, because items may refer to later ones. */
function registerItems(context: ScreenContext, { element: packageElement, name, id }: ScreenPackage): void {
  const ids = new Set<string>();
  const names = new Set<string>();
  // Copy the elements: packages may share them, but need different IDs.
  const items = packageElement.children.map(
    (element) => ({ ...element, props: { ...element.props } }) as ItemElement,
  );
  packageElement.children = items;
  for (const element of items) {
    const itemName = element.props.name ?? '';
    element.props.id ??= `n${hashOf(itemName).slice(0, 6)}`;
    const itemId = element.props.id;
    if (!itemName) context.errors.add(`${element.kind} without a name`, element.source);
    if (ids.has(itemId)) context.errors.add(`duplicate ID ${itemId} in ${name}`, element.source);
    if (names.has(itemName)) context.errors.add(`duplicate name "${itemName}" in ${name}`, element.source);
    ids.add(itemId);
    names.add(itemName);
    const url = `ui://${id}${itemId}`;
    context.urls.set(`${name}/${itemName}`, url);
    const controllers = element.children.filter((child) => child.kind === 'controller');
    context.controllers.set(url, controllers.map(createControllerData));
  }
}

/** Converts the items of a package. */
function convertPackage(context: ScreenContext, { element, name, items }: ScreenPackage): void {
  for (const itemElement of element.children as ItemElement[]) {
    const item = convertItem(context, name, itemElement);
    if (item) items.push(item);
    else context.errors.add(`<${itemElement.kind}> isn't allowed in a package`, itemElement.source);
  }
}

/** Converts an item. Images and glyphs keep their hashes until the atlases are packed. Returns null for unknown kinds. */
function convertItem(context: ScreenContext, pkg: string, element: ItemElement): UnpackedItem | null {
  const { kind, props, source } = element;
  const base = { id: props.id!, name: props.name };
  switch (kind) {
    case 'component':
      return createComponentItem(context, pkg, element);
    case 'imageItem': {
      const hash = context.addPackageImage(props.image, pkg, source);
      const entry = context.images.get(hash);
      // If several items have the same drawing, screens refer to the first one.
      if (entry && !entry.item && !isUnshipped(pkg)) entry.item = { pkg, ...base };
      return { type: 'image', ...base, hash };
    }
    case 'clipItem': {
      const { frameRate, frames } = props;
      return {
        type: 'clip',
        ...base,
        frameRate,
        size: frames[0]?.size ?? [0, 0],
        frames: frames.map((frame) => context.addPackageImage(frame, pkg, source)),
      };
    }
    case 'fontItem': {
      const { fontSize, lineHeight = fontSize, isTintable = false } = props;
      const glyphs = Object.entries(props.glyphs).map(([char, image]) => ({
        char,
        sprite: context.addPackageImage(image, pkg, source),
        x: 0,
        y: 0,
        advance: image.size[0],
      }));
      return { type: 'font', ...base, fontSize, lineHeight, tint: isTintable, glyphs };
    }
    case 'soundItem':
      return { type: 'sound', ...base, file: props.file };
    default:
      return null;
  }
}

/** Returns the package whose atlas contains an image that `pkg` displays. */
function findOwner({ packages, item }: UsedImage, pkg: string, hasSharedPackage: boolean): string {
  // The title screen can only use images of its own packages, because the others haven't loaded yet.
  if (TITLE_SCREEN_PACKAGES.includes(pkg)) return TITLE_SCREEN_PACKAGES.find((name) => packages.has(name))!;
  // Named images stay in the package that declares them.
  if (item && !TITLE_SCREEN_PACKAGES.includes(item.pkg)) return item.pkg;
  const gamePackages = [...packages].filter(
    (name) => !TITLE_SCREEN_PACKAGES.includes(name) && !isUnshipped(name),
  );
  if (gamePackages.length > 1 && hasSharedPackage) return SHARED_PACKAGE;
  // Unshipped packages use the images of shipped ones, but not the other way round.
  if (isUnshipped(pkg) && gamePackages.length > 0) return gamePackages[0];
  return pkg;
}

/**
 * Returns a function that groups the images of the shared package by the atlas pages that contain them: "lobby" or
 * "battle" for what is displayed there first, "atlas" for all others.
 */
function createStartupGroupFinder(
  screenPackages: ScreenPackage[],
  findDisplayedImages: (name: string) => Set<string>,
): (hash: string) => string {
  const lobbyImages = new Set(LOBBY_PACKAGES.flatMap((name) => [...findDisplayedImages(name)]));
  const battleImages = new Set(BATTLE_PACKAGES.flatMap((name) => [...findDisplayedImages(name)]));
  const sharedItems = screenPackages.find(({ name }) => name === SHARED_PACKAGE)?.items ?? [];
  for (const item of sharedItems)
    if (item.type === 'image' && HERO_CARD_IMAGES.test(item.name)) battleImages.add(item.hash);
  return (hash) => {
    if (lobbyImages.has(hash)) return 'lobby';
    return battleImages.has(hash) ? 'battle' : 'atlas';
  };
}

/**
 * Returns the hashes of the images in each package's atlas: its own named images, frames and glyphs, and those that
 * `ownerOf` assigns to it.
 */
function listAtlasImages(
  { images, packageImages }: ScreenContext,
  screenPackages: ScreenPackage[],
  ownerOf: (hash: string, pkg: string) => string,
): Map<string, Set<string>> {
  const hashesByPackage = new Map(screenPackages.map(({ name }) => [name, new Set(packageImages.get(name))]));
  for (const [hash, { packages }] of images)
    for (const pkg of packages) hashesByPackage.get(ownerOf(hash, pkg))!.add(hash);
  return hashesByPackage;
}

/** Renders all images, and packs those of each package into atlases. */
async function packImages(
  images: ScreenContext['images'],
  hashesByPackage: Map<string, Set<string>>,
  startupGroupOf: (hash: string) => string,
): Promise<Map<string, PackedImages>> {
  const rasters = new Map<string, Raster>();
  await Promise.all([...images].map(async ([hash, { image }]) => rasters.set(hash, await rasterize(image))));
  const packedPackages = new Map<string, PackedImages>();
  await Promise.all(
    [...hashesByPackage].map(async ([name, hashes]) => {
      const packageRasters = [...hashes].map((hash) => rasters.get(hash)!);
      const groupOf = name === SHARED_PACKAGE ? startupGroupOf : undefined;
      const folder = isUnshipped(name) ? UNSHIPPED_DIR : 'res';
      packedPackages.set(name, await packAtlas(name, packageRasters, { groupOf, folder }));
    }),
  );
  return packedPackages;
}

/** Returns the atlas file that contains an image. */
function findAtlasFile({ atlases, sprites }: PackedImages, hash: string): string {
  const { atlas } = sprites.get(hash)!;
  return atlases[atlas].file;
}

/** Packs all images into atlases, and replaces the placeholders by real URLs. */
async function assemblePackages(
  context: ScreenContext,
  screenPackages: ScreenPackage[],
): Promise<PackageData[]> {
  const { images } = context;
  // Only tests convert screens without the shared package.
  const hasSharedPackage = screenPackages.some(({ name }) => name === SHARED_PACKAGE);
  const ownerOf = (hash: string, pkg: string): string => findOwner(images.get(hash)!, pkg, hasSharedPackage);
  const hashesByPackage = listAtlasImages(context, screenPackages, ownerOf);
  const findDisplayedImages = createDisplayedImageFinder(screenPackages);
  const startupGroupOf = createStartupGroupFinder(screenPackages, findDisplayedImages);
  const packedPackages = await packImages(images, hashesByPackage, startupGroupOf);

  const packageIds = new Map(screenPackages.map(({ name, id }) => [name, id]));
  /** Returns the URL of an image that `pkg` displays. */
  const urlOf = (hash: string, pkg: string): string => {
    const owner = ownerOf(hash, pkg);
    return `ui://${packageIds.get(owner)}${itemIdOf(hash, images.get(hash)!, owner)}`;
  };
  return screenPackages.map((screenPackage) => {
    const { id, name } = screenPackage;
    const { atlases, sprites } = packedPackages.get(name)!;
    const foreignAtlases = new Set<string>();
    for (const hash of findDisplayedImages(name)) {
      const owner = ownerOf(hash, name);
      if (owner !== name) foreignAtlases.add(findAtlasFile(packedPackages.get(owner)!, hash));
    }
    const items = createItems(screenPackage, images, hashesByPackage.get(name)!, sprites);
    return {
      id,
      name,
      atlases,
      ...(foreignAtlases.size > 0 ? { foreignAtlases: [...foreignAtlases].sort() } : {}),
      items: replacePlaceholders(items, urlOf),
    };
  });
}

/** Replaces placeholders such as "image:0a1b2c:Shop" by the URLs of the images. */
function replacePlaceholders(items: ItemData[], urlOf: (hash: string, pkg: string) => string): ItemData[] {
  const json = JSON.stringify(items);
  return JSON.parse(json.replace(/image:(\w+):(\w+)/g, (_all, hash, pkg) => urlOf(hash, pkg)));
}

/** Returns the ID of an image within the package whose atlas contains it. */
const itemIdOf = (hash: string, { item }: UsedImage, owner: string): string =>
  item?.pkg === owner ? item.id : `p${hash.slice(0, 6)}`;

/** Adds the atlas regions to the items of a package, and an item for each image of its atlas that has none. */
function createItems(
  { name: pkg, items }: ScreenPackage,
  images: Map<string, UsedImage>,
  hashes: Set<string>,
  sprites: Map<string, SpriteData>,
): ItemData[] {
  const imageOf = (hash: string): Omit<ImageItem, 'type' | 'id' | 'name'> => {
    const { nineSlice, tile } = images.get(hash)!.image;
    return { ...sprites.get(hash)!, ...(nineSlice ? { nineSlice } : {}), ...(tile ? { tile } : {}) };
  };
  const namedItems = items.map((item): ItemData => {
    if (item.type !== 'image') return resolveFrames(item, sprites);
    const { hash, ...imageItem } = item;
    return { ...imageItem, ...imageOf(hash) };
  });
  const otherHashes = [...hashes].filter((hash) => images.get(hash)!.item?.pkg !== pkg);
  const otherItems = otherHashes.map((hash): ItemData => {
    const id = itemIdOf(hash, images.get(hash)!, pkg);
    return { type: 'image', id, name: id, ...imageOf(hash) };
  });
  return [...namedItems, ...otherItems];
}

/** Replaces the hashes of frames and glyphs by their atlas regions. */
function resolveFrames(
  item: Exclude<UnpackedItem, { type: 'image' }>,
  sprites: Map<string, SpriteData>,
): ItemData {
  const sprite = (hash: string): SpriteData => sprites.get(hash)!;
  if (item.type === 'clip') return { ...item, frames: item.frames.map(sprite) };
  if (item.type === 'font')
    return { ...item, glyphs: item.glyphs.map((glyph) => ({ ...glyph, sprite: sprite(glyph.sprite) })) };
  return item;
}
