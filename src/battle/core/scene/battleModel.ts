import { type RandInfo, RandomUtil } from '../../../base/randomUtil';
import { reportError } from '../../../base/report';
import type { ClockModelBase } from '../clock/clockModelBase';
import type { RecordModelBase, UserCtlData } from '../record/recordModelBase';
import type { BattleDispatcher } from './battleDispatcher';
import type { BattleScene } from './battleScene';

/** Models that the core requires. The game registers subclasses with more functions. */
interface CoreModels {
  clockModel: ClockModelBase;
  recordModel: RecordModelBase;
}
/** All models by name, as `getModel` returns them. The game adds its own by declaration merging. */
export interface BattleModels extends CoreModels {}
export type BattleModelName = keyof BattleModels;

/**
 * Complete input of a battle. The same configuration and player inputs always lead to the same battle. The game adds its
 * own members by declaration merging.
 */
export interface BattleConfig {
  battleId: number;
  randInfo: RandInfo;
  frameRate?: number;
  viewFrameRate?: number;
}
/** Parameters for the commands that enter and leave a battle, and for its plugins. */
export interface EnterBattleParam {
  battleScene: BattleScene;
  /** Configuration of the battle. */
  enterParam: BattleConfig;
  replayParam?: { userCtlData?: UserCtlData } | null;
}

/** Base class for a part of a battle's state. */
export class BattleModelBase {
  private _battleModel: BattleModel | null = null;
  private _isDisposed = false;

  constructor(readonly modelName: BattleModelName) {}

  _setInfo(model: BattleModel): void {
    this._battleModel = model;
  }
  get battleModel(): BattleModel {
    return this._battleModel!;
  }
  get dispatcher(): BattleDispatcher {
    return this._battleModel!.dispatcher;
  }
  init(_param: BattleConfig): void {}
  /** Called after all models are initialized. */
  afterInit(): void {}
  dispose(): void {
    this._battleModel = null;
    this._isDisposed = true;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
}

/** The named models of one battle and its only source of random numbers. */
export class BattleModel {
  /** In the order of their registration, including models that a later one of the same name has replaced. */
  private readonly _models: BattleModelBase[] = [];
  private readonly _modelsByName = new Map<BattleModelName, BattleModelBase>();
  private _random!: RandomUtil;
  private _isDisposed = false;

  constructor(private _scene: BattleScene | null) {}

  get battleScene(): BattleScene {
    return this._scene!;
  }
  get dispatcher(): BattleDispatcher {
    return this._scene!.dispatcher;
  }
  registerModel(model: BattleModelBase): void {
    model._setInfo(this);
    this._models.push(model);
    this._modelsByName.set(model.modelName, model);
  }
  getModel<Name extends BattleModelName>(name: Name): BattleModels[Name] {
    return this._modelsByName.get(name) as BattleModels[Name];
  }

  initBattleModel({ enterParam }: EnterBattleParam): void {
    // Parameters of a linear congruential generator, of which `s` is the seed.
    const { a, c, m, s } = enterParam.randInfo;
    this._random = new RandomUtil(a, c, m, s);
  }
  initSubModel({ enterParam }: EnterBattleParam): void {
    this.forEachModel('init model:', (model) => model.init(enterParam));
    this.forEachModel('afterInit model:', (model) => model.afterInit());
  }

  /** Returns a random number from 0 to below 1. */
  random(): number {
    return this._random.nextFloat();
  }
  /** Maps `r` (0 to 1) to an integer from min to max, or with `keepFraction` to a fraction below max + 1. */
  getAreaValue(r: number, max: number, min = 0, keepFraction = false): number {
    // + 1, so that the integers include `max`.
    const value = r * (max - min + 1) + min;
    return keepFraction ? value : Math.floor(value);
  }

  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this.forEachModel('dispose model:', (model) => model.dispose());
    this._scene = null;
    this._models.length = 0;
    this._modelsByName.clear();
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }

  private forEachModel(description: string, callback: (model: BattleModelBase) => void): void {
    for (const model of this._models) {
      try {
        callback(model);
      } catch (error) {
        reportError(`${description}${model.modelName}failed!`, error);
      }
    }
  }

  // All below is unused so far, meant for rules and scripts that need random integers or probabilities.
  /** Returns a random integer from min to max, both inclusive. */
  randomArea(max: number, min = 0, keepFraction = false): number {
    return this.getAreaValue(this.random(), max, min, keepFraction);
  }
  /** Returns true in `percentage` % of all calls, with two decimal places. */
  checkProb(percentage: number): boolean {
    return this._random.nextInt() % 10000 < Math.round(100 * percentage);
  }
}
