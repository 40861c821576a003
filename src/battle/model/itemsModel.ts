import { HashMap } from '../../base/hashMap';
import { reportError } from '../../base/report';
import { BattleModelBase } from '../core/scene/battleModel';
import { SceneObjectType } from '../define/info/sceneObjectInfo';
import type { BattleSceneBullet, BattleSceneSnare } from '../define/object/sceneObjects';

export type SkillItem = BattleSceneBullet | BattleSceneSnare;

/** Items on the field: the bullets and snares of skills. */
export class ItemsModel extends BattleModelBase {
  private readonly _items = new HashMap<number, SkillItem>();
  private readonly _itemsByType = new Map<number, SkillItem[]>();
  private _nextId = 1;

  constructor() {
    super('itemModel');
  }

  getNewItemId(): number {
    return this._nextId++;
  }
  addItem(item: SkillItem): void {
    const { id, type } = item.getInfo();
    if (this._items.get(id)) {
      reportError(`item existed! id:${id}`);
      return;
    }
    this._items.set(id, item);
    const itemsOfType = this._itemsByType.get(type);
    if (itemsOfType) itemsOfType.push(item);
    else this._itemsByType.set(type, [item]);
    this.dispatcher.fire('IE_itemAdded', { item });
  }
  removeItem(item: SkillItem): void {
    const { id, type } = item.getInfo();
    if (!this._items.get(id)) {
      reportError(`item not existed! id:${id}`);
      return;
    }
    this.dispatcher.fire('IE_itemRemoving', { item });
    this._items.remove(id);
    const itemsOfType = this._itemsByType.get(type) ?? [];
    // Faster than `indexOf`, because the newest items are processed and removed first.
    const index = itemsOfType.lastIndexOf(item);
    if (index >= 0) itemsOfType.splice(index, 1);
    this.dispatcher.fire('IE_itemRemoved', { item });
  }
  disposeItem(item: SkillItem): void {
    const itemId = item.getInfo().id;
    if (this._items.get(itemId)) this.removeItem(item);
    this.dispatcher.fire('IE_itemPrevDispose', { item });
    item.dispose();
    this.dispatcher.fire('IE_itemDisposed', { itemId });
  }
  /** Returns the internal list, which changes when items are added or removed. */
  getItemByType<T extends SkillItem = SkillItem>(type: number): readonly T[] | undefined {
    return this._itemsByType.get(type) as T[] | undefined;
  }
  forEachItem(visitor: (item: SkillItem) => void): void {
    this._items.forEach((_id, item) => {
      visitor(item);
    });
  }

  override dispose(): void {
    this._items.forEach((_id, item) => {
      item.dispose();
    });
    this._items.dispose();
    this._itemsByType.clear();
    super.dispose();
  }

  // All below is unused so far, meant for scripts that find items, and snares by a custom value.
  getItemById(id: number): SkillItem | null {
    return this._items.get(id);
  }
  getAllItems(out: SkillItem[] = []): SkillItem[] {
    this.forEachItem((item) => out.push(item));
    return out;
  }
  getSnareAll(): BattleSceneSnare[] {
    return [...(this.getItemByType<BattleSceneSnare>(SceneObjectType.snare) ?? [])];
  }
  /** The value '1' matches 1. */
  getSnareBySign(key: string, value: unknown, out: BattleSceneSnare[] = []): BattleSceneSnare[] {
    for (const snare of this.getItemByType<BattleSceneSnare>(SceneObjectType.snare) ?? []) {
      // biome-ignore lint/suspicious/noDoubleEquals: scripts may store the value 1 as '1'
      if (snare.getInfo().getCustomParam(key) == value) out.push(snare);
    }
    return out;
  }
}
