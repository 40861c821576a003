import { Rectangle, type Texture, type TextureSource } from 'pixi.js';
import { reportOnce } from '../../base/report';
import { waitForAll } from '../../base/waitForAll';
import type { ClipFrame } from '../display/clipNode';
import type { ImageAsset } from '../display/imageNode';
import { createSubTexture, loadTexture, setPackageTextureLoader } from '../display/textures';
import { type BitmapFont, setBitmapFontLoader } from '../text/bitmapFont';
import type { AtlasData, ItemData, PackageData, SpriteData } from './format';

const URL_PREFIX = 'ui://';
/** Length of a package ID, which the item ID follows without a separator. */
const ID_LENGTH = 8;

interface PackageItem {
  pkg: UIPackage;
  item: ItemData;
}

/**
 * UI packages and the lookup of their items by URL: "ui://Package/item", or "ui://" + package ID (8 characters) + item
 * ID.
 */
export class UIPackage {
  private static readonly _packagesById = new Map<string, UIPackage>();
  private static readonly _packagesByName = new Map<string, UIPackage>();
  readonly id: string;
  readonly name: string;
  private readonly _itemsById = new Map<string, ItemData>();
  private readonly _itemsByName = new Map<string, ItemData>();
  private readonly _textures = new Map<SpriteData, Texture>();
  private readonly _fonts = new Map<string, BitmapFont>();

  constructor(readonly data: PackageData) {
    this.id = data.id;
    this.name = data.name;
    for (const item of data.items) {
      this._itemsById.set(item.id, item);
      this._itemsByName.set(item.name, item);
    }
  }

  static addPackage(data: PackageData): UIPackage {
    const pkg = new UIPackage(data);
    UIPackage._packagesById.set(pkg.id, pkg);
    UIPackage._packagesByName.set(pkg.name, pkg);
    return pkg;
  }

  static getByName(name: string): UIPackage | null {
    return UIPackage._packagesByName.get(name) ?? null;
  }
  static getById(id: string): UIPackage | null {
    return UIPackage._packagesById.get(id) ?? null;
  }

  static isPackageUrl(url: string | null | undefined): boolean {
    return url?.startsWith(URL_PREFIX) ?? false;
  }

  /** Returns the package of a URL, or null if it isn't loaded. */
  static getByUrl(url: string): UIPackage | null {
    const path = url.slice(URL_PREFIX.length);
    // URLs with names contain a slash, and URLs with IDs don't.
    const slash = path.indexOf('/');
    return slash < 0
      ? UIPackage.getById(path.slice(0, ID_LENGTH))
      : UIPackage.getByName(path.slice(0, slash));
  }

  /** Returns null and reports an error if the URL leads nowhere. */
  static find(url: string): PackageItem | null {
    const pkg = UIPackage.getByUrl(url);
    if (!pkg) {
      reportOnce(`no package loaded for "${url}"`);
      return null;
    }
    const slash = url.indexOf('/', URL_PREFIX.length);
    const item =
      slash < 0
        ? pkg.getItem(url.slice(URL_PREFIX.length + ID_LENGTH))
        : pkg.getItemByName(url.slice(slash + 1));
    if (item) return { pkg, item };
    reportOnce(`no item "${url}" in package ${pkg.name}`);
    return null;
  }

  /** Returns the item of a "ui://" URL, or null for file paths. */
  static findItem(url: string): ItemData | null {
    return UIPackage.isPackageUrl(url) ? (UIPackage.find(url)?.item ?? null) : null;
  }

  /** Converts a URL to the form with IDs. */
  static normalize(url: string): string {
    const hasNames = url.includes('/', URL_PREFIX.length);
    const packageItem = hasNames ? UIPackage.find(url) : null;
    return packageItem ? packageItem.pkg.urlOf(packageItem.item) : url;
  }

  /** Loads an image by its path or "ui://" URL. Calls back with null if it can't be loaded. */
  static loadImage(url: string, callback: (image: ImageAsset | null) => void): void {
    if (!UIPackage.isPackageUrl(url)) {
      loadTexture(url, (texture) =>
        callback(texture && { texture, width: texture.orig.width, height: texture.orig.height }),
      );
      return;
    }
    const packageItem = UIPackage.find(url);
    if (packageItem) packageItem.pkg.image(packageItem.item, callback);
    else callback(null);
  }

  /** Returns the URL of an item, in the form with IDs. */
  urlOf(item: ItemData): string {
    return `${URL_PREFIX}${this.id}${item.id}`;
  }
  getItem(id: string): ItemData | null {
    return this._itemsById.get(id) ?? null;
  }
  getItemByName(name: string): ItemData | null {
    return this._itemsByName.get(name) ?? null;
  }

  /** Calls back synchronously if the atlas is loaded, and with null if it can't be loaded. */
  image(item: ItemData, callback: (image: ImageAsset | null) => void): void {
    if (item.type !== 'image') {
      reportOnce(`"${item.name}" of package ${this.name} is not an image, but a ${item.type}`);
      callback(null);
      return;
    }
    this.loadSprite(item, (texture) => {
      const [width, height] = item.size;
      callback(texture && { texture, width, height, nineSlice: item.nineSlice, tile: item.tile });
    });
  }

  /** Calls back when all frames have loaded. Frames that can't be loaded have no texture. */
  clip(item: ItemData, callback: (frames: ClipFrame[], rate: number) => void): void {
    if (item.type !== 'clip') {
      callback([], 1);
      return;
    }
    const frames: ClipFrame[] = [];
    const onLoaded = waitForAll(item.frames.length, () => callback(frames, item.frameRate));
    item.frames.forEach((data, i) => {
      this.loadSprite(data, (texture) => {
        frames[i] = { texture };
        onLoaded();
      });
    });
  }

  /** Builds a bitmap font when a text first uses it. */
  loadFont(item: ItemData, callback: (font: BitmapFont | null) => void): void {
    if (item.type !== 'font') {
      reportOnce(`"${item.name}" of package ${this.name} is not a font, but a ${item.type}`);
      callback(null);
      return;
    }
    const cached = this._fonts.get(item.id);
    if (cached) {
      callback(cached);
      return;
    }
    const { fontSize, lineHeight, tint } = item;
    const font: BitmapFont = { fontSize, lineHeight, tint, glyphs: new Map() };
    const onLoaded = waitForAll(item.glyphs.length, () => {
      this._fonts.set(item.id, font);
      callback(font);
    });
    for (const { char, sprite, x, y, advance } of item.glyphs) {
      this.loadSprite(sprite, (texture) => {
        font.glyphs.set(char, { texture, x, y, advance });
        onLoaded();
      });
    }
  }

  /** Cuts an image out of its atlas, and calls back with null if the atlas can't be loaded. */
  loadSprite(data: SpriteData, callback: (texture: Texture | null) => void): void {
    const cached = this._textures.get(data);
    if (cached) {
      callback(cached);
      return;
    }
    const atlas = this.data.atlases[data.atlas];
    loadTexture(atlas.file, (atlasTexture) => {
      if (!atlasTexture) {
        callback(null);
        return;
      }
      // Another call may have created the texture while the atlas was loading.
      const texture = this._textures.get(data) ?? createSpriteTexture(atlasTexture.source, atlas, data);
      this._textures.set(data, texture);
      callback(texture);
    });
  }

  /** All atlas files that the package's components need, including those of other packages. */
  get atlasFiles(): string[] {
    const { atlases, foreignAtlases = [] } = this.data;
    return [...atlases.map(({ file }) => file), ...foreignAtlases];
  }
  /** Loads the atlases and the given images. Calls back when all have loaded or failed. */
  loadAtlases(callback: () => void, images: readonly string[] = []): void {
    const files = [...this.atlasFiles, ...images];
    const onLoaded = waitForAll(files.length, callback);
    for (const file of files) loadTexture(file, onLoaded);
  }
}

setPackageTextureLoader((url, callback) =>
  UIPackage.loadImage(url, (image) => callback(image?.texture ?? null)),
);
setBitmapFontLoader((url, callback) => {
  const packageItem = UIPackage.find(url);
  if (packageItem) packageItem.pkg.loadFont(packageItem.item, callback);
  else callback(null);
});

function createSpriteTexture(source: TextureSource, atlas: AtlasData, data: SpriteData): Texture {
  source.resolution = atlas.scale;
  const [x, y, width, height] = data.rect.map((length) => length / atlas.scale);
  const [fullWidth, fullHeight] = data.size;
  const [left, top] = data.offset ?? [0, 0];
  // 0.01 px: tolerates rounding errors of the scaled size.
  const isTrimmed = left > 0 || top > 0 || width < fullWidth - 0.01 || height < fullHeight - 0.01;
  return createSubTexture({
    source,
    frame: new Rectangle(x, y, width, height),
    orig: new Rectangle(0, 0, fullWidth, fullHeight),
    trim: isTrimmed ? new Rectangle(left, top, width, height) : undefined,
  });
}
