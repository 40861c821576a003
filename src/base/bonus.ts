// Rewards and costs: "materialType:materialId:count" joined by "#". For example, "1:1:500#2:5:3" is 500 gold and 3 items.

const parseNumber = (text: string | undefined): number => (text?.trim() ? Number(text) : Number.NaN);

/** Definition of a material. Services add the data of the tables. */
export interface MaterialInfo {
  name: string;
  desc: string;
}

/** A reward or cost: one material with its count. */
export class BonusItem {
  /** Returns the definition of a material, or null. Set by the application. */
  static findMaterial: (materialType: number, materialId: number) => MaterialInfo | null = () => null;

  constructor(
    public materialType = 0,
    public materialId = 0,
    public count = 0,
    /** Extra data of the material after the count: the effect ID of a gem. Usually empty. */
    public ext0 = '',
  ) {}

  /**
   * Parses the first reward of a text. Returns null if there is no text. Invalid types and IDs are NaN, counts are 0.
   */
  static parseFromString(text: string | null | undefined): BonusItem | null {
    if (!text) return null;
    const [type, id, count, ...rest] = text.split('#', 1)[0].split(':');
    return new BonusItem(parseNumber(type), parseNumber(id), parseNumber(count) || 0, rest.join(':'));
  }

  static parseFromTypeIdCount(
    type: number,
    id: number,
    count: number,
    ext0: string | number = '',
  ): BonusItem {
    return new BonusItem(type, id, count, String(ext0));
  }

  /** Definition of the material, or null if it is unknown. */
  get material(): MaterialInfo | null {
    return BonusItem.findMaterial(this.materialType, this.materialId);
  }

  bonusKey(): string {
    return `${this.materialType}:${this.materialId}`;
  }

  bonusToString(): string {
    const text = `${this.materialType}:${this.materialId}:${this.count}`;
    return this.ext0 ? `${text}:${this.ext0}` : text;
  }

  clone(): BonusItem {
    return new BonusItem(this.materialType, this.materialId, this.count, this.ext0);
  }
}

/** A list of rewards or costs. */
export class BonusWrapper {
  constructor(private readonly _items: BonusItem[] = []) {}

  /** Parses all valid rewards of a text. If there is no text, returns null, or an empty list with `emptyIfAbsent`. */
  static parseFromString(text: string | null | undefined, emptyIfAbsent: true): BonusWrapper;
  static parseFromString(text: string | null | undefined, emptyIfAbsent?: boolean): BonusWrapper | null;
  static parseFromString(text: string | null | undefined, emptyIfAbsent = false): BonusWrapper | null {
    if (!text) return emptyIfAbsent ? new BonusWrapper() : null;
    const items: BonusItem[] = [];
    for (const part of text.split('#')) {
      const item = BonusItem.parseFromString(part);
      if (item && Number.isFinite(item.materialType) && Number.isFinite(item.materialId)) items.push(item);
    }
    return new BonusWrapper(items);
  }

  /** Parses all valid rewards of a text. Returns an empty list if there is no text. */
  static parseOrEmpty(text: string | null | undefined): BonusWrapper {
    return BonusWrapper.parseFromString(text, /* emptyIfAbsent */ true);
  }

  get itemCount(): number {
    return this._items.length;
  }

  getAllBonuses(): BonusItem[] {
    return this._items;
  }

  mulByTimes(times: number): this {
    for (const item of this._items) item.count *= times;
    return this;
  }

  /** Increases the count of the same material, or adds a new item. */
  addBonusItem(item: BonusItem): this {
    const existingItem = this._items.find(
      (candidate) =>
        candidate.materialId === item.materialId &&
        candidate.materialType === item.materialType &&
        candidate.ext0 === item.ext0,
    );
    if (existingItem) existingItem.count += item.count;
    else this._items.push(item.clone());
    return this;
  }

  addBonus(other: BonusWrapper): this {
    for (const item of other._items) this.addBonusItem(item);
    return this;
  }

  clone(): BonusWrapper {
    return new BonusWrapper(this._items.map((item) => item.clone()));
  }

  bonusWrapperToString(): string {
    return this._items.map((item) => item.bonusToString()).join('#');
  }
}
