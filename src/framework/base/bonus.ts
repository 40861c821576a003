// Rewards and costs: "materialType:materialId:count" joined by "#".

export class BonusItem {
  constructor(
    public materialType = 0,
    public materialId = 0,
    public count = 0,
    /** Anything that stands behind the count. */
    public ext0 = '',
  ) {}

  /** Null when the text is not an item. */
  static parseFromString(text: string): BonusItem | null {
    const [type, id, count, ...rest] = text.split(':');
    const numbers = [type, id, count].map((part) => (part?.trim() ? Number(part) : Number.NaN));
    if (numbers.some((value) => !Number.isFinite(value))) return null;
    return new BonusItem(numbers[0], numbers[1], numbers[2], rest.join(':'));
  }

  static parseFromTypeIdCount(
    type: number,
    id: number,
    count: number,
    ext0: string | number = '',
  ): BonusItem {
    return new BonusItem(type, id, count, String(ext0));
  }

  bonusKey(): string {
    return `${this.materialType}:${this.materialId}`;
  }

  bonusToString(): string {
    return `${this.materialType}:${this.materialId}:${this.count}${this.ext0 && `:${this.ext0}`}`;
  }

  clone(): BonusItem {
    return new BonusItem(this.materialType, this.materialId, this.count, this.ext0);
  }
}

export class BonusWrapper {
  constructor(private readonly _items: BonusItem[] = []) {}

  /** Parts that are no items are left out. An absent text gives an empty list with the flag, else null. */
  static parseFromString(text: string | null | undefined, emptyIfAbsent: true): BonusWrapper;
  static parseFromString(text: string | null | undefined, emptyIfAbsent?: boolean): BonusWrapper | null;
  static parseFromString(text: string | null | undefined, emptyIfAbsent = false): BonusWrapper | null {
    if (!text) return emptyIfAbsent ? new BonusWrapper() : null;
    const items = text.split('#').map((part) => BonusItem.parseFromString(part));
    return new BonusWrapper(items.filter((item) => item !== null));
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

  /** Adds to the item of the same material, or as a new one. */
  addBonusItem(item: BonusItem): this {
    const same = this._items.find((own) => own.bonusKey() === item.bonusKey() && own.ext0 === item.ext0);
    if (same) same.count += item.count;
    else this._items.push(item.clone());
    return this;
  }

  addBonus(other: BonusWrapper): this {
    for (const item of [...other._items]) this.addBonusItem(item);
    return this;
  }

  clone(): BonusWrapper {
    return new BonusWrapper(this._items.map((item) => item.clone()));
  }

  bonusWrapperToString(): string {
    return this._items.map((item) => item.bonusToString()).join('#');
  }
}
