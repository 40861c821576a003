// Base class and helpers for the services of features. They read the player data on every access, because the server
// sends changed values before it answers a request.

import { BonusWrapper } from '../../base/bonus';
import { ClockTimeDispatcher } from '../../base/clockTimeDispatcher';
import type { DeepReadonly, FeatureIdOf, StoredValue, StoredValueType } from '../../base/ids';
import { reportError } from '../../base/report';
import { FeatureId } from '../../data/features';
import { countedMaterials } from '../../data/storedValues';
import { LocalStorage } from '../../framework/utils/localStorage';
import { ServiceBaseWithReconnect } from '../../projectCore/services/serviceBaseWithReconnect';
import { UserInfo } from '../../protocol/records/userInfo';
import { PopupModuleMgr } from '../popup/popupModuleMgr';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import type { ScreenArgs } from '../registry/screenArgs';
import type { ScreenName } from '../registry/screenTable';
import { getUserGenData, ServiceMgr, serviceOf } from '../registry/serviceMgr';

/** Calls the handler for each changed value of the player data. */
export function onDataChange(handler: (type: StoredValueType, id: number) => void): void {
  serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', ({ data }) => handler(data.type, data.id));
}
const MIN_MIDNIGHT_DELAY_MS = 1000;
const MAX_MIDNIGHT_DELAY_MS = 10_000;
/** Runs the callback shortly after midnight. The random delay prevents all clients from sending requests at once. */
export function onNextDay(callback: () => void): void {
  ClockTimeDispatcher.instance.on('nextDayGMT8', () => {
    const delayRange = MAX_MIDNIGHT_DELAY_MS - MIN_MIDNIGHT_DELAY_MS;
    setTimeout(callback, MIN_MIDNIGHT_DELAY_MS + delayRange * Math.random());
  });
}
/** Returns a function that computes a value from the player data, and caches it until the data changes. */
export function cacheByUserData<T>(computeValue: () => T): () => T {
  let version = -1;
  let value: T;
  return () => {
    const playerData = getUserGenData();
    if (version !== playerData.version) {
      version = playerData.version;
      value = computeValue();
    }
    return value;
  };
}
/** Shows a reward in a dialog. */
export function showAward(reward: BonusWrapper): void {
  PopupModuleMgr.me.showAnnouncement(FeatureId.GetAward, reward);
}
/** Opens a screen after a response from the server, unless a battle has started in the meantime. */
export function openOutsideBattle<Name extends ScreenName>(
  id: FeatureIdOf<Name>,
  ...data: ScreenArgs<Name>
): void {
  if (!serviceOf('BattleEventService').hasBattleForeground()) GameModuleMgr.me.openModule(id, ...data);
}

const getOfferKey = (offer: string): string => `${UserInfo.storageKey}_${offer}`;
/** Returns whether the offer was already shown on this occasion, such as a day. Remembered after a reload. */
export const wasOfferShown = (offer: string, occasion: number): boolean =>
  LocalStorage.getLocalString(getOfferKey(offer)) === String(occasion);
export const markOfferShown = (offer: string, occasion: number): void =>
  LocalStorage.setLocalString(getOfferKey(offer), String(occasion));

/** Returns whether the player owns all items of a cost text: "type:id:count#type:id:count". */
export function canAfford(cost: string | null | undefined): boolean {
  return BonusWrapper.parseOrEmpty(cost)
    .getAllBonuses()
    .every((item) => ServiceMgr.me.getMaterialCount(item.materialType, item.materialId) >= item.count);
}

/** Receives the result code of a request, where 0 is success. */
export type ResultCallback = ((result: number) => void) | null;
/** Called only if the request has succeeded, which means that `result` is 0. */
export type RewardCallback = ((result: number, reward: BonusWrapper) => void) | null;
/** Also called with the `result` of failed requests, then without a reward. */
export type RewardResultCallback = ((result: number, reward?: BonusWrapper | null) => void) | null;
/** The field with the reward has two names, depending on the request. */
interface RewardReply {
  result: number;
  reward?: string;
  rewards?: string;
}

// These functions create handlers for responses. All of them report failed requests as errors.
//
// | function                    | calls back after success | after a failure     |
// | --------------------------- | ------------------------ | ------------------- |
// | `createReplyHandler`        | with the response        | no                  |
// | `createSuccessHandler`      | with 0                   | no                  |
// | `createRewardHandler`       | with 0 and the reward    | no                  |
// | `createResultHandler`       | with 0                   | with the error code |
// | `createRewardResultHandler` | with 0 and the reward    | with the error code |

export function createReplyHandler<T extends { result: number }>(
  errorText: string,
  done?: (reply: T) => void,
) {
  return (reply: T): void => {
    if (reply.result === 0) done?.(reply);
    else reportError(`${errorText}${reply.result}`);
  };
}
export const createSuccessHandler = (errorText: string, callback: ResultCallback) =>
  createReplyHandler(errorText, () => callback?.(0));
export function createRewardHandler(errorText: string, callback: RewardCallback) {
  return createReplyHandler<RewardReply>(errorText, ({ result, reward, rewards }) =>
    callback?.(result, BonusWrapper.parseOrEmpty(reward ?? rewards)),
  );
}
export function createResultHandler(errorText: string, callback: ResultCallback) {
  return ({ result }: { result: number }): void => {
    if (result !== 0) reportError(`${errorText}${result}`);
    callback?.(result);
  };
}
export function createRewardResultHandler(errorText: string, callback: RewardResultCallback) {
  return ({ result, reward, rewards }: RewardReply): void => {
    if (result === 0) {
      callback?.(result, BonusWrapper.parseOrEmpty(reward ?? rewards));
      return;
    }
    reportError(`${errorText}${result}`);
    callback?.(result);
  };
}

/**
 * Changes a stored value before the server responds, so that the player needn't wait. The returned handler corrects
 * it after the response, also if the request has failed, and calls `done`. Don't use this for requests with `once`,
 * because a repeated one gets no response.
 */
export function withOptimisticValue<T, R>(
  storedValue: StoredValue<T>,
  value: DeepReadonly<T>,
  done: (reply: R) => void,
): (reply: R) => void {
  const { type, id } = storedValue;
  const notifyListeners = (): void =>
    serviceOf('UserDataService').fire('UDE_pushUserGenDataChanged', { type, id });
  const endOptimisticValue = getUserGenData().setOptimistically(storedValue, value);
  notifyListeners();
  return (reply) => {
    const isCorrected = endOptimisticValue();
    if (isCorrected) notifyListeners();
    done(reply);
  };
}
/** Deducts a cost before the server responds, so that fast taps can't spend more than the player has. */
export function withOptimisticPayment<R>(cost: string, done: (reply: R) => void): (reply: R) => void {
  // One handler per item: each corrects its count, and calls the previous one.
  let onReply = done;
  for (const { materialType, materialId, count } of BonusWrapper.parseOrEmpty(cost).getAllBonuses()) {
    const storedValue = countedMaterials[materialType]!.byId(materialId);
    onReply = withOptimisticValue(storedValue, getUserGenData().get(storedValue) - count, onReply);
  }
  return onReply;
}

/** Base of services whose state is in stored values of a single type. */
export abstract class FeatureService extends ServiceBaseWithReconnect {
  /** Type of the stored values that belong to this service. */
  abstract getGenDataType(): StoredValueType;
  /** Called when one of the service's stored values has changed. */
  protected onStoredValueChanged(_id: number): void {}
  protected onNextDay(): void {}

  protected override initOKEnd(): void {
    super.initOKEnd();
    onDataChange((type, id) => {
      if (type === this.getGenDataType()) this.onStoredValueChanged(id);
    });
    onNextDay(() => this.onNextDay());
  }
  protected read<T>(storedValue: StoredValue<T>): DeepReadonly<T> {
    return getUserGenData().get(storedValue);
  }
}
