// What the services of features have in common: they read the player's cells whenever they are asked, and the server
// sends changed cells before it answers a request.

import { BonusWrapper } from '../../base/bonus';
import { ClockTimeDispatcher } from '../../base/clockTimeDispatcher';
import type { Cell, CellType, DeepReadonly, FeatureIdOf } from '../../base/ids';
import { reportError } from '../../base/report';
import { countedMaterials } from '../../data/cells';
import { ModuleId } from '../../data/features';
import { LocalStorage } from '../../framework/utils/localStorage';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { UserInfo } from '../../protocol/records/userInfo';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import type { ScreenName } from '../framework/moduleTable';
import type { ScreenArgs } from '../framework/openedWith';
import { getUserGenData, ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { PopupModuleMgr } from '../popup/popupModuleMgr';

export function onDataChange(handler: (type: CellType, id: number) => void): void {
  serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', ({ data }) => handler(data.type, data.id));
}
/** Runs something shortly after midnight, with a random delay, so that not all clients ask the server at once. */
function onNextDay(work: () => void): void {
  ClockTimeDispatcher.instance.on('nextDayGMT8', () => setTimeout(work, 1000 + 9000 * Math.random()));
}
/** Gives a function that works out a value from the player's data and keeps it until the data change. */
export function fromData<T>(workOut: () => T): () => T {
  let version = -1;
  let value: T;
  return () => {
    const data = getUserGenData();
    if (version !== data.version) {
      version = data.version;
      value = workOut();
    }
    return value;
  };
}
export function showAward(reward: BonusWrapper): void {
  PopupModuleMgr.me.showAnnouncement(ModuleId.GetAward, reward);
}
/** Opens a screen that had to wait for an answer of the server, unless a battle has begun meanwhile. */
export function openOutsideBattle<Name extends ScreenName>(
  id: FeatureIdOf<Name>,
  ...data: ScreenArgs<Name>
): void {
  if (!serviceOf('BattleEventService').hasBattleForeground()) GameModuleMgr.me.openModule(id, ...data);
}

const offerKey = (offer: string): string => `${UserInfo.ownKey}_${offer}`;
/** Whether the offer was shown on this occasion, such as a day, also before a reload. */
export const wasOfferShown = (offer: string, occasion: number): boolean =>
  LocalStorage.getLocalString(offerKey(offer)) === String(occasion);
export const markOfferShown = (offer: string, occasion: number): void =>
  LocalStorage.setLocalString(offerKey(offer), String(occasion));

/** Whether the player owns all items of a reward text. */
export function canAfford(cost: string | null | undefined): boolean {
  return BonusWrapper.parseFromString(cost, true)
    .getAllBonuses()
    .every((item) => ServiceMgr.me.getMaterialCount(item.materialType, item.materialId) >= item.count);
}

export type ResultCallback = ((result: number) => void) | null;
export type RewardCallback = ((result: number, reward: BonusWrapper) => void) | null;
interface RewardReply {
  result: number;
  reward?: string;
  rewards?: string;
}
/** Handles the answer to a request. A refusal is reported, and `done` isn't called. */
export function onSuccess<T extends { result: number }>(failure: string, done?: (reply: T) => void) {
  return (reply: T): void => {
    if (reply.result === 0) done?.(reply);
    else reportError(`${failure}${reply.result}`);
  };
}
/** The same for callers that only want to know when it is done. */
export const onDone = (failure: string, callback: ResultCallback) => onSuccess(failure, () => callback?.(0));
/** The same, but the caller is told of a refusal too. */
export function onResult(failure: string, callback: ResultCallback) {
  return ({ result }: { result: number }): void => {
    if (result !== 0) reportError(`${failure}${result}`);
    callback?.(result);
  };
}
/**
 * For requests that change one cell. The cell counts as changed before the server answers, so that nobody has to wait.
 * Not for requests that are sent `once`: a second one would never be answered.
 */
export function setOptimistically<T, R>(
  cell: Cell<T>,
  value: DeepReadonly<T>,
  done: (reply: R) => void,
): (reply: R) => void {
  const { type, id } = cell;
  const tell = (): void => serviceOf('UserDataService').fire('UDE_pushUserGenDataChanged', { type, id });
  const settle = getUserGenData().setOptimistically(cell, value);
  tell();
  return (reply) => {
    if (settle()) tell();
    done(reply);
  };
}
/** The same for the price: a player who taps on quickly sees what he has left, and never asks for more than that. */
export function payOptimistically<R>(cost: string, done: (reply: R) => void): (reply: R) => void {
  return BonusWrapper.parseFromString(cost, true)
    .getAllBonuses()
    .reduce((then, { materialType, materialId, count }) => {
      const cell = countedMaterials[materialType]!.at(materialId);
      return setOptimistically(cell, getUserGenData().get(cell) - count, then);
    }, done);
}
export function onReward(failure: string, done: (reward: BonusWrapper) => void) {
  return onSuccess<RewardReply>(failure, ({ reward, rewards }) =>
    done(BonusWrapper.parseFromString(reward ?? rewards, true)),
  );
}

export abstract class FeatureService extends ServiceBaseWithReconnect {
  /** Type of the cells that belong to this service. */
  abstract getGenDataType(): CellType;
  /** Called when one of the service's own cells has changed. */
  protected onCellChanged(_id: number): void {}
  protected onNextDay(): void {}

  protected override initOKEnd(): void {
    super.initOKEnd();
    onDataChange((type, id) => {
      if (type === this.getGenDataType()) this.onCellChanged(id);
    });
    onNextDay(() => this.onNextDay());
  }
  protected read<T>(cell: Cell<T>): DeepReadonly<T> {
    return getUserGenData().get(cell);
  }
}
