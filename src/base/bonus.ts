// Rewards and costs: "materialType:materialId:count" joined by "#".

const number = (text: string | undefined): number => (text?.trim() ? Number(text) : Number.NaN);

export class BonusItem {
  /** What the tables say of a material; the services that know them plug themselves in. */
  static findMaterial: (materialType: number, materialId: number) => any = () => null;

  constructor(
    public materialType = 0,
    public materialId = 0,
    public count = 0,
    /** What a text has behind the count, if anything. */
    public ext0 = '',
  ) {}

  /** The first reward of a text; null when there is no text. A part that is no number reads as NaN, a count as 0. */
  static parseFromString(text: string | null | undefined): BonusItem | null {
    if (!text) return null;
    const [type, id, count, ...rest] = text.split('#', 1)[0].split(':');
    return new BonusItem(number(type), number(id), number(count) || 0, rest.join(':'));
  }

  static parseFromTypeIdCount(
    type: number,
    id: number,
    count: number,
    ext0: string | number = '',
  ): BonusItem {
    return new BonusItem(type, id, count, String(ext0));
  }

  /** The material's definition, with its name; null when there is none. */
  get material(): any {
    return BonusItem.findMaterial(this.materialType, this.materialId);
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

  /** Parts that name no material are left out. An absent text gives an empty list with the flag, else null. */
  static parseFromString(text: string | null | undefined, emptyIfAbsent: true): BonusWrapper;
  static parseFromString(text: string | null | undefined, emptyIfAbsent?: boolean): BonusWrapper | null;
  static parseFromString(text: string | null | undefined, emptyIfAbsent = false): BonusWrapper | null {
    if (!text) return emptyIfAbsent ? new BonusWrapper() : null;
    return new BonusWrapper(
      text.split('#').flatMap((part) => {
        const item = BonusItem.parseFromString(part);
        return item && Number.isFinite(item.materialType + item.materialId) ? [item] : [];
      }),
    );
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
    const same = this._items.find(
      (own) =>
        own.materialId === item.materialId &&
        own.materialType === item.materialType &&
        own.ext0 === item.ext0,
    );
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
