// Screens (content/screens/*.tsx) to UI packages.

import path from 'node:path';
import type { Element, Picture } from '../../content/screen/elements';
import type { ItemData, PackageData, SpriteData } from '../../src/engine/ui/format';
import { packAtlas } from './atlas';
import { componentItem } from './components';
import { loadModules } from './modules';
import { CONTENT, hashOf, UNOPENED_DIR } from './paths';
import { pictureHash, type Raster, rasterize } from './pictures';
import { ContentErrors } from './report';
import { type Draft, picturesShownBy } from './shown';
import { filesIn } from './trace';

/** Packages that are shown before the shared one is loaded. They bring all their pictures along. */
export const BOOT_PACKAGES = ['Login', 'Confirm'];
/** Nothing opens these screens yet, so nothing of them may travel to players. */
export const UNOPENED_PACKAGES = ['EquipSmithing', 'HeroInfo', 'LevelAward', 'PlayerInfo', 'Summon'];
const SHARED_PACKAGE = 'Common';
/** Shared pictures lie together by who shows them first: the lobby, then the first battle. */
const FIRST_SHOWN = {
  lobby: ['Lobby', 'Challenge'],
  battle: ['Guide', 'BattleCore', 'BattleUI'],
};
/** Items that code puts on the cards of heroes, by their names. */
const ON_CARDS = /^(job|bannerc|Star)_/;

const isUnopened = (name: string): boolean => UNOPENED_PACKAGES.includes(name);

/** What the conversion of one package needs to know about the others. */
export class ScreenContext {
  readonly errors = new ContentErrors();
  /** "Package/Component" to its address. */
  readonly addresses = new Map<string, string>();
  /** Pictures by hash, with the packages that show them. */
  readonly pictures = new Map<
    string,
    { picture: Picture; users: Set<string>; item?: { pkg: string; id: string; name: string } }
  >();

  /** By package: hashes of pictures that it must hold itself, also when another package has the same drawing. */
  readonly packagePictures = new Map<string, Set<string>>();

  resolveReference(ref: string, pkg: string, source: Element['source']): string {
    if (ref.startsWith('ui://')) return ref;
    const address = this.addresses.get(ref.includes('/') ? ref : `${pkg}/${ref}`);
    if (!address) this.errors.add(`there is no "${ref}"`, source);
    else if (isUnopened(ref.split('/')[0]) && !isUnopened(pkg))
      this.errors.add(`players don't load "${ref}"`, source);
    return address ?? '';
  }

  /** Address of a picture, which belongs to the package that shows it, or to the shared one. */
  addPicture(picture: Picture | string, pkg: string, source: Element['source']): string {
    if (typeof picture === 'string') return picture === '' ? '' : this.resolveReference(picture, pkg, source);
    if (picture?.kind !== 'picture' || !picture.svg) {
      this.errors.add('a picture without a drawing', source);
      return '';
    }
    const hash = pictureHash(picture);
    const known = this.pictures.get(hash) ?? { picture, users: new Set() };
    known.users.add(pkg);
    this.pictures.set(hash, known);
    return `picture:${hash}:${pkg}`;
  }

  /** For named pictures, frames and glyphs, which lie in the package's own atlas: answers the picture's hash. */
  addPackagePicture(picture: Picture, pkg: string, source: Element['source']): string {
    if (!this.addPicture(picture, pkg, source)) return '';
    const hash = pictureHash(picture);
    const kept = this.packagePictures.get(pkg) ?? new Set();
    this.packagePictures.set(pkg, kept.add(hash));
    return hash;
  }
}

interface PackageDraft extends Draft {
  pkg: Element;
}

export async function buildScreens(folder = path.join(CONTENT, 'screens')): Promise<PackageData[]> {
  const modules = await loadModules(filesIn(folder, /^[A-Z]\w*\.tsx$/));
  const context = new ScreenContext();
  const drafts: PackageDraft[] = [];
  for (const [file, module] of modules) {
    const pkg = module.default as Element | undefined;
    const name = path.basename(file, '.tsx');
    if (pkg?.kind !== 'package') {
      context.errors.add(`must export a <Package> by default`, { fileName: file, lineNumber: 1 });
      continue;
    }
    if (pkg.props.name !== name)
      context.errors.add(`package is named ${pkg.props.name}, its file ${name}`, pkg.source);
    const { id } = pkg.props;
    if (!/^[0-9a-z]{8}$/.test(id)) context.errors.add('a package needs an id of 8 characters', pkg.source);
    const other = drafts.find((draft) => draft.id === id);
    if (other) context.errors.add(`${other.name} has the id ${id} already`, pkg.source);
    drafts.push({ pkg, name, id, items: [] });
  }
  // Packages that nothing opens come last: so they change nothing in the others.
  drafts.sort((a, b) => Number(isUnopened(a.name)) - Number(isUnopened(b.name)));
  for (const draft of drafts) register(context, draft);
  for (const draft of drafts) convertPackage(context, draft);
  context.errors.throwIfAny();
  return assemblePackages(context, drafts);
}

/** Gives all components of a package their addresses before any is converted: they refer to each other in any order. */
function register(context: ScreenContext, { pkg, name, id }: PackageDraft): void {
  const ids = new Set<string>();
  const names = new Set<string>();
  // Packages may share components; each gives them ids of its own.
  pkg.children = pkg.children.map((element) => ({ ...element, props: { ...element.props } }));
  for (const element of pkg.children) {
    const itemName: string = element.props.name;
    element.props.id ??= `n${hashOf(itemName).slice(0, 6)}`;
    const itemId: string = element.props.id;
    if (!itemName) context.errors.add(`${element.kind} without a name`, element.source);
    if (ids.has(itemId)) context.errors.add(`id ${itemId} stands twice in ${name}`, element.source);
    if (names.has(itemName)) context.errors.add(`${itemName} stands twice in ${name}`, element.source);
    ids.add(itemId);
    names.add(itemName);
    context.addresses.set(`${name}/${itemName}`, `ui://${id}${itemId}`);
  }
}

function convertPackage(context: ScreenContext, draft: PackageDraft): void {
  const { pkg, name } = draft;
  for (const element of pkg.children) {
    const { props, source } = element;
    const base = { id: props.id as string, name: props.name as string };
    if (element.kind === 'component') draft.items.push(componentItem(context, name, element));
    else if (element.kind === 'pictureItem') {
      const hash = context.addPackagePicture(props.of, name, source);
      const known = context.pictures.get(hash);
      // The first name that a drawing has is the one by which screens show it.
      if (known && !known.item && !isUnopened(name)) known.item = { pkg: name, ...base };
      draft.items.push({ type: 'image', ...base, hash } as unknown as ItemData);
    } else if (element.kind === 'clipItem') {
      const frames = (props.frames as Picture[]).map((frame) =>
        context.addPackagePicture(frame, name, source),
      );
      const size = props.frames[0]?.size ?? [0, 0];
      draft.items.push({ type: 'clip', ...base, rate: props.rate, size, frames } as unknown as ItemData);
    } else if (element.kind === 'fontItem') {
      const glyphs = Object.entries(props.glyphs as Record<string, Picture>).map(([char, picture]) => ({
        char,
        sprite: context.addPackagePicture(picture, name, source),
        x: 0,
        y: 0,
        advance: picture.size[0],
      }));
      const { fontSize, lineHeight = fontSize, tint = false } = props;
      draft.items.push({ type: 'font', ...base, fontSize, lineHeight, tint, glyphs } as unknown as ItemData);
    } else if (element.kind === 'soundItem') draft.items.push({ type: 'sound', ...base, file: props.file });
    else context.errors.add(`<${element.kind}> has no place in a package`, source);
  }
}

/** Draws all pictures, packs them by owner and puts the true addresses in. */
async function assemblePackages(context: ScreenContext, drafts: Draft[]): Promise<PackageData[]> {
  const hasShared = drafts.some((draft) => draft.name === SHARED_PACKAGE);
  const rasters = new Map<string, Raster>();
  await Promise.all(
    [...context.pictures].map(async ([hash, { picture }]) => rasters.set(hash, await rasterize(picture))),
  );
  const ownerOf = (hash: string, user: string): string => {
    const { users, item } = context.pictures.get(hash)!;
    if (BOOT_PACKAGES.includes(user)) return BOOT_PACKAGES.find((name) => users.has(name))!;
    if (item && !BOOT_PACKAGES.includes(item.pkg)) return item.pkg;
    const others = [...users].filter((name) => !BOOT_PACKAGES.includes(name) && !isUnopened(name));
    if (others.length > 1 && hasShared) return SHARED_PACKAGE;
    return isUnopened(user) ? (others[0] ?? user) : user;
  };
  const owned = new Map(drafts.map(({ name }) => [name, new Set(context.packagePictures.get(name))]));
  for (const [hash, { users }] of context.pictures)
    for (const user of users) owned.get(ownerOf(hash, user))!.add(hash);

  const idOf = new Map(drafts.map((draft) => [draft.name, draft.id]));
  const itemOf = (hash: string, owner: string): string => {
    const named = context.pictures.get(hash)!.item;
    return named?.pkg === owner ? named.id : `p${hash.slice(0, 6)}`;
  };
  const shownBy = picturesShownBy(drafts);
  const first = Object.entries(FIRST_SHOWN).map(([turn, names]) => ({ turn, shown: names.map(shownBy) }));
  const onCards = drafts
    .find(({ name }) => name === SHARED_PACKAGE)
    ?.items.filter(({ type, name }) => type === 'image' && ON_CARDS.test(name))
    .map((item) => (item as unknown as { hash: string }).hash);
  first.at(-1)!.shown.push(new Set(onCards));
  const turnOf = (hash: string): string =>
    first.find(({ shown }) => shown.some((hashes) => hashes.has(hash)))?.turn ?? 'atlas';
  const packed = new Map(
    await Promise.all(
      drafts.map(async ({ name }) => {
        const own = [...owned.get(name)!].map((hash) => rasters.get(hash)!);
        const folder = isUnopened(name) ? UNOPENED_DIR : 'res';
        return [
          name,
          { own, ...(await packAtlas(name, own, name === SHARED_PACKAGE ? turnOf : undefined, folder)) },
        ] as const;
      }),
    ),
  );
  /** Atlas files of other packages from which the components of this one show something. */
  const borrowedBy = (name: string): string[] => {
    const files = [...shownBy(name)].flatMap((hash) => {
      const owner = ownerOf(hash, name);
      const { atlases, sprites } = packed.get(owner)!;
      return owner === name ? [] : atlases[sprites.get(hash)!.atlas].file;
    });
    return [...new Set(files)].sort();
  };
  const write = (draft: Draft): PackageData => {
    const { own, atlases, sprites } = packed.get(draft.name)!;
    const named = new Set<string>();
    const items = draft.items.map((item) => {
      if (item.type !== 'image') return resolveFrames(item, sprites);
      const { hash, ...rest } = item as ItemData & { hash: string };
      named.add(item.id);
      return { ...rest, ...imageOf(sprites.get(hash)!, rasters.get(hash)!) } as ItemData;
    });
    for (const { hash } of own) {
      const id = itemOf(hash, draft.name);
      if (!named.has(id))
        items.push({ type: 'image', id, name: id, ...imageOf(sprites.get(hash)!, rasters.get(hash)!) });
    }
    const text = JSON.stringify(items).replace(/picture:(\w+):(\w+)/g, (_all, hash: string, user: string) => {
      const owner = ownerOf(hash, user);
      return `ui://${idOf.get(owner)}${itemOf(hash, owner)}`;
    });
    const borrowed = borrowedBy(draft.name);
    return {
      id: draft.id,
      name: draft.name,
      atlases,
      ...(borrowed.length > 0 ? { borrowed } : {}),
      items: JSON.parse(text),
    };
  };
  return drafts.map(write);
}

function imageOf(
  sprite: SpriteData,
  raster: Raster,
): Omit<Extract<ItemData, { type: 'image' }>, 'type' | 'id' | 'name'> {
  const { nine, tile } = raster.picture;
  return { ...sprite, ...(nine ? { nine } : {}), ...(tile ? { tile } : {}) };
}

/** Puts the places of frames and glyphs in the atlas where their hashes stood. */
function resolveFrames(item: ItemData, sprites: Map<string, SpriteData>): ItemData {
  const sprite = (hash: unknown): SpriteData => sprites.get(hash as string)!;
  if (item.type === 'clip') return { ...item, frames: item.frames.map(sprite) };
  if (item.type === 'font')
    return { ...item, glyphs: item.glyphs.map((glyph) => ({ ...glyph, sprite: sprite(glyph.sprite) })) };
  return item;
}
