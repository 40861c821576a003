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
import { packAtlas } from './atlas';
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
/**
 * Packages by startup phase. The images that they display from the shared package are in separate atlas pages, so that
 * each phase loads only what it needs.
 */
const STARTUP_PACKAGES = {
  lobby: ['Lobby', 'Challenge'],
  battle: ['Guide', 'BattleCore', 'BattleUI'],
};
/** Names of images that code displays on hero cards. They are needed in the first battle. */
const HERO_CARD_IMAGES = /^(job|bannerc|Star)_/;

const isUnshipped = (name: string): boolean => UNSHIPPED_PACKAGES.includes(name);

/** An image with the packages that use it. `item` is set if screens can refer to the image by name. */
interface UsedImage {
  image: SvgImage;
  packages: Set<string>;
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

  /** Registers an image. Returns a placeholder for its URL, which is known after packing. */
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
  const modules = await loadModules<{ default?: ScreenElement }>(listInputFiles(folder, /^[A-Z]\w*\.tsx$/));
  const context = new ScreenContext();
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
  // Convert unshipped packages last, so that they don't affect the output of the others.
  screenPackages.sort((a, b) => Number(isUnshipped(a.name)) - Number(isUnshipped(b.name)));
  for (const screenPackage of screenPackages) registerItems(context, screenPackage);
  for (const screenPackage of screenPackages) convertPackage(context, screenPackage);
  context.errors.throwIfAny();
  return assemblePackages(context, screenPackages);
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

/**
 * Returns the package whose atlas contains an image for a package that displays it. Images of several packages are in the
 * shared one, but the packages of the startup can't use it yet.
 */
function findOwner({ packages, item }: UsedImage, user: string, hasSharedPackage: boolean): string {
  if (TITLE_SCREEN_PACKAGES.includes(user)) return TITLE_SCREEN_PACKAGES.find((name) => packages.has(name))!;
  if (item && !TITLE_SCREEN_PACKAGES.includes(item.pkg)) return item.pkg;
  const otherPackages = [...packages].filter(
    (name) => !TITLE_SCREEN_PACKAGES.includes(name) && !isUnshipped(name),
  );
  if (otherPackages.length > 1 && hasSharedPackage) return SHARED_PACKAGE;
  return isUnshipped(user) ? (otherPackages[0] ?? user) : user;
}

/** Returns a function that finds the startup phase that needs an image first, or "atlas" for later ones. */
function createStartupGroupFinder(
  screenPackages: ScreenPackage[],
  findDisplayedImages: (name: string) => Set<string>,
): (hash: string) => string {
  const startupGroups = Object.entries(STARTUP_PACKAGES).map(([group, names]) => ({
    group,
    hashSets: names.map(findDisplayedImages),
  }));
  const sharedItems = screenPackages.find(({ name }) => name === SHARED_PACKAGE)?.items ?? [];
  const heroCardImages = sharedItems.flatMap((item) =>
    item.type === 'image' && HERO_CARD_IMAGES.test(item.name) ? item.hash : [],
  );
  startupGroups.at(-1)!.hashSets.push(new Set(heroCardImages));
  return (hash) =>
    startupGroups.find(({ hashSets }) => hashSets.some((hashes) => hashes.has(hash)))?.group ?? 'atlas';
}

/** Renders all images, packs them into atlases, and replaces the placeholders by real URLs. */
async function assemblePackages(
  context: ScreenContext,
  screenPackages: ScreenPackage[],
): Promise<PackageData[]> {
  const rasters = new Map<string, Raster>();
  await Promise.all(
    [...context.images].map(async ([hash, { image }]) => rasters.set(hash, await rasterize(image))),
  );
  const hasSharedPackage = screenPackages.some(({ name }) => name === SHARED_PACKAGE);
  const ownerOf = (hash: string, user: string): string =>
    findOwner(context.images.get(hash)!, user, hasSharedPackage);
  const hashesByPackage = new Map(
    screenPackages.map(({ name }) => [name, new Set(context.packageImages.get(name))]),
  );
  for (const [hash, { packages }] of context.images)
    for (const user of packages) hashesByPackage.get(ownerOf(hash, user))!.add(hash);

  const packageIds = new Map(screenPackages.map(({ name, id }) => [name, id]));
  const itemIdOf = (hash: string, owner: string): string => {
    const namedItem = context.images.get(hash)!.item;
    return namedItem?.pkg === owner ? namedItem.id : `p${hash.slice(0, 6)}`;
  };
  const findDisplayedImages = createDisplayedImageFinder(screenPackages);
  const startupGroupOf = createStartupGroupFinder(screenPackages, findDisplayedImages);
  const packPackage = async (name: string) => {
    const packageRasters = [...hashesByPackage.get(name)!].map((hash) => rasters.get(hash)!);
    const groupOf = name === SHARED_PACKAGE ? startupGroupOf : undefined;
    const folder = isUnshipped(name) ? UNSHIPPED_DIR : 'res';
    return { packageRasters, ...(await packAtlas(name, packageRasters, groupOf, folder)) };
  };
  const packedPackages = new Map(
    await Promise.all(screenPackages.map(async ({ name }) => [name, await packPackage(name)] as const)),
  );
  /** Returns atlas files of other packages that the components of this one need. */
  const findForeignAtlases = (name: string): string[] => {
    const files = [...findDisplayedImages(name)].flatMap((hash) => {
      const owner = ownerOf(hash, name);
      const { atlases, sprites } = packedPackages.get(owner)!;
      return owner === name ? [] : atlases[sprites.get(hash)!.atlas].file;
    });
    return [...new Set(files)].sort();
  };
  const createPackage = (screenPackage: ScreenPackage): PackageData => {
    const { packageRasters, atlases, sprites } = packedPackages.get(screenPackage.name)!;
    const namedIds = new Set<string>();
    const items = screenPackage.items.map((item): ItemData => {
      if (item.type !== 'image') return resolveFrames(item, sprites);
      const { hash, ...imageItem } = item;
      namedIds.add(item.id);
      return { ...imageItem, ...imageOf(sprites.get(hash)!, rasters.get(hash)!) };
    });
    // Add the images that have no item of their own.
    for (const { hash } of packageRasters) {
      const id = itemIdOf(hash, screenPackage.name);
      if (!namedIds.has(id))
        items.push({ type: 'image', id, name: id, ...imageOf(sprites.get(hash)!, rasters.get(hash)!) });
    }
    const json = JSON.stringify(items).replace(/image:(\w+):(\w+)/g, (_all, hash: string, user: string) => {
      const owner = ownerOf(hash, user);
      return `ui://${packageIds.get(owner)}${itemIdOf(hash, owner)}`;
    });
    const foreignAtlases = findForeignAtlases(screenPackage.name);
    return {
      id: screenPackage.id,
      name: screenPackage.name,
      atlases,
      ...(foreignAtlases.length > 0 ? { foreignAtlases } : {}),
      items: JSON.parse(json),
    };
  };
  return screenPackages.map(createPackage);
}

/** Returns the properties of an image item: its atlas region, and how it is stretched. */
function imageOf(sprite: SpriteData, raster: Raster): Omit<ImageItem, 'type' | 'id' | 'name'> {
  const { nineSlice, tile } = raster.image;
  return { ...sprite, ...(nineSlice ? { nineSlice } : {}), ...(tile ? { tile } : {}) };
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
