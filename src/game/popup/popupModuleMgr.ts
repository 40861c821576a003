import type { FeatureId } from '../../base/ids';
import { ModuleOpenData } from '../../data/featureData';
import { ModuleId } from '../../data/features';
import type { AsyncLoadPanel } from '../../framework/panels/asyncPanels';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { withAllCode } from '../framework/lateCode';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { PopupLane, type PopupTask } from './popupLane';

interface Offer extends PopupTask {
  moduleId: FeatureId;
  weight: number;
}
const ABOVE_ALL = 999;

function findCandidates(): Offer[] {
  const offers = new Map<FeatureId, Offer>();
  const add = (moduleId: FeatureId, weight: number, open: () => void): void => {
    offers.set(moduleId, { moduleId, weight, open });
  };
  for (const { id, push } of ModuleOpenData.getAllModuleList())
    if (String(push ?? '') !== '') add(id, Number(push), () => GameModuleMgr.me.openModule(id));
  const gift = ModuleOpenData.getInfoById(ModuleId.PushGift);
  add(ModuleId.PushGift, gift ? Number(gift.push) : ABOVE_ALL, () =>
    serviceOf('PushGiftService').popupModule(),
  );
  return [...offers.values()].sort((a, b) => a.moduleId - b.moduleId);
}
const isPeaceful = (): boolean => !serviceOf('BattleEventService').hasBattle;

/** Decides what opens by itself, and when. */
export class PopupModuleMgr {
  private static _me: PopupModuleMgr | null = null;
  static get me(): PopupModuleMgr {
    return (PopupModuleMgr._me ??= new PopupModuleMgr());
  }
  private readonly _candidates = findCandidates();
  /** Over whatever the player has open: a reward doesn't wait for the offer in which it was bought. */
  private readonly _celebrations = new PopupLane(isPeaceful, (): void => this._offers.start());
  /** The lobby's page on which the offers began. */
  private _home: FeatureId | undefined;
  /** When the player is back in the lobby, the most important first; news of research that has ended come before. */
  private readonly _offers = new PopupLane<Offer>(
    (): boolean =>
      isPeaceful() &&
      this.isAtHome &&
      !this._celebrations.isRunning &&
      !serviceOf('FurnaceService').hasEndedResearch,
  );

  constructor() {
    serviceOf('ModuleOpenService').on('SHOW_MODULE_OPEN', this.startPopup, this);
  }
  get celebrates(): boolean {
    return this._celebrations.isRunning;
  }
  /** Not while the offers wait for the player to come back. */
  get makesOffers(): boolean {
    return this._offers.isRunning;
  }
  /** What an offer or an advice has led to, a window or another page, isn't covered by the next one. */
  private get isAtHome(): boolean {
    return GameModuleMgr.me.getModuleList().every((id) => id === ModuleId.Lobby || id === this._home);
  }

  /** What the player has won: a module with its data, or what makes a panel. */
  celebrate(window: FeatureId | (() => AsyncLoadPanel), data: unknown = null): void {
    if (typeof window === 'function')
      this._celebrations.queue.push({
        open(gone) {
          const panel = window();
          panel.isNews = true;
          panel.showWithCallback(data, gone);
        },
      });
    else {
      withAllCode(() => {
        const { view } = GameModuleMgr.me.getModule(window)?.cntlr ?? {};
        if (view) view.isNews = true;
      });
      this._celebrations.queue.push({
        moduleId: window,
        open: () => GameModuleMgr.me.openModule(window, data),
      });
    }
    this._celebrations.start();
  }

  startPopup(): void {
    this._home = GameModuleMgr.me.getModule(ModuleId.Lobby)?.child?.moduleID;
    this.buildQueue();
    if (!this._offers.isRunning) this._offers.queue.sort((a, b) => b.weight - a.weight);
    this._celebrations.start();
    this._offers.start();
  }
  /** A service may offer its panel only once for each time it is asked, so locked ones are not asked. */
  private buildQueue(): void {
    const modules = serviceOf('ModuleOpenService');
    for (const offer of this._candidates) {
      const { moduleId } = offer;
      if (!modules.tryModuleOpen(moduleId) && !modules.checkOnWaitOpen(moduleId)) continue;
      // One that waits already is asked too: else it would come twice in a row.
      const isDue = ServiceMgr.me.getService(moduleId)?.needPopup;
      if (isDue && !this._offers.queue.includes(offer)) this._offers.queue.push(offer);
    }
  }

  // Nothing in the game uses these yet: for whoever asks which offers wait.
  get hasTask(): boolean {
    return this._offers.queue.length > 0;
  }
  get headTask(): PopupTask | undefined {
    return this._offers.queue[0];
  }
}
