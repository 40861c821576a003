import type { AppEvent } from '../../base/events';
import type { FeatureId, FeatureIdOf } from '../../base/ids';
import { ModuleOpenData } from '../../data/featureData';
import { ModuleId } from '../../data/features';
import type { AsyncLoadPanel } from '../../framework/panels/asyncPanels';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { afterCodeLoaded } from '../framework/deferredCode';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import type { ScreenName } from '../framework/moduleTable';
import type { ScreenArgs } from '../framework/openedWith';
import { ServiceMgr, serviceOf } from '../framework/serviceMgr';
import { oncePerFrame } from '../utils/timers';
import { PopupQueue, type PopupTask } from './popupQueue';

/** Service whose dialog can open automatically, once per occasion such as a day or a defeat. */
interface OfferService extends ServiceBase {
  /** Whether the dialog is due. Asking changes nothing. */
  readonly needPopup?: boolean;
  /** Called when the dialog has opened, also by a tap. Ends the occasion. */
  onPopupOpened?(): void;
}
interface Offer extends PopupTask {
  moduleId: FeatureId;
  weight: number;
}
const MAX_WEIGHT = 999;

function isDue(id: FeatureId): boolean {
  const modules = serviceOf('ModuleOpenService');
  const isUnlocked = modules.tryModuleOpen(id) || modules.checkOnWaitOpen(id);
  return isUnlocked && Boolean(ServiceMgr.me.getService<OfferService>(id)?.needPopup);
}
function findCandidates(): Offer[] {
  const offers = new Map<FeatureId, Offer>();
  const add = (moduleId: FeatureId, weight: number, open: () => void): void => {
    // The player may have bought the offer while it was waiting.
    offers.set(moduleId, { moduleId, weight, open: () => isDue(moduleId) && open() });
  };
  for (const { id, push } of ModuleOpenData.getAllModuleList())
    if (String(push ?? '') !== '') add(id, Number(push), () => GameModuleMgr.me.openUntyped(id));
  const gift = ModuleOpenData.getInfoById(ModuleId.PushGift);
  add(ModuleId.PushGift, gift ? Number(gift.push) : MAX_WEIGHT, () =>
    serviceOf('PushGiftService').popupModule(),
  );
  return [...offers.values()].sort((a, b) => a.moduleId - b.moduleId);
}
function isOutsideBattle(): boolean {
  const battles = serviceOf('BattleEventService');
  return ['none', 'over', 'shown'].includes(battles.stage) && !battles.hasBattleForeground();
}

/** Decides which windows open by themselves, and when. */
export class PopupModuleMgr {
  private static _me: PopupModuleMgr | null = null;
  static get me(): PopupModuleMgr {
    return (PopupModuleMgr._me ??= new PopupModuleMgr());
  }
  private readonly _candidates = findCandidates();
  /** Rewards and other good news. They open over any screen, also over the offer in which they were bought. */
  private readonly _celebrations = new PopupQueue(isOutsideBattle, (): void => this._offers.start());
  /** The page of the lobby that was open when the offers began. */
  private _home: FeatureId | undefined;
  /** Offers, the most important first. They wait until the player is back in the lobby, and until all news are told. */
  private readonly _offers = new PopupQueue<Offer>(
    (): boolean =>
      serviceOf('BattleEventService').stage === 'none' &&
      this.isOnStartPage &&
      !this._celebrations.isRunning &&
      !serviceOf('FurnaceService').hasEndedResearch,
  );

  constructor() {
    serviceOf('ModuleOpenService').on('SHOW_MODULE_OPEN', () => this.startPopup());
    // Offers that wait open as soon as the player has read a result or is back on their page.
    const startOffers = oncePerFrame(() => this._offers.start());
    GameModuleMgr.me.on(ModuleEvent.CLOSE, startOffers);
    GameModuleMgr.me.on(ModuleEvent.OPEN, ({ data: id }: AppEvent<FeatureId>) => {
      startOffers();
      if (GameModuleMgr.me.isOpen(id)) ServiceMgr.me.getService<OfferService>(id)?.onPopupOpened?.();
    });
  }
  get isShowingAnnouncement(): boolean {
    return this._celebrations.isRunning;
  }
  /** Whether offers are being shown. False while they wait for the player to come back. */
  get isShowingOffer(): boolean {
    return this._offers.isRunning;
  }
  /** Whether the player is where the offers began. If one of them has led him elsewhere, the next one waits. */
  private get isOnStartPage(): boolean {
    const home = [ModuleId.Lobby, ModuleId.WeeklyTargetScore, this._home, this._offers.tasks[0]?.moduleId];
    return GameModuleMgr.me.getModuleList().every((id) => home.includes(id));
  }

  /** Shows good news: a module with its data, or a panel, which the function makes. */
  showAnnouncement<Name extends ScreenName>(window: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): void;
  showAnnouncement(makePanel: () => AsyncLoadPanel): void;
  showAnnouncement(window: FeatureId | (() => AsyncLoadPanel), data: unknown = null): void {
    if (typeof window === 'function')
      this._celebrations.tasks.push({
        open(gone) {
          const panel = window();
          panel.isAnnouncement = true;
          panel.showWithCallback(data, gone);
        },
      });
    else {
      afterCodeLoaded(() => {
        const { view } = GameModuleMgr.me.getModule(window)?.cntlr ?? {};
        if (view) view.isNews = true;
      });
      this._celebrations.tasks.push({
        moduleId: window,
        open: () => GameModuleMgr.me.openUntyped(window, data),
      });
    }
    this._celebrations.start();
  }

  /** Opens what is due, but only while the player is on this page of the lobby, by default the current one. */
  startPopup(page = GameModuleMgr.me.getModule(ModuleId.Lobby)?.child?.moduleID): void {
    this._home = page;
    this.buildQueue();
    if (!this._offers.isRunning) this._offers.tasks.sort((a, b) => b.weight - a.weight);
    this._celebrations.start();
    this._offers.start();
  }
  private buildQueue(): void {
    for (const offer of this._candidates)
      if (!this._offers.tasks.includes(offer) && isDue(offer.moduleId)) this._offers.tasks.push(offer);
  }

  // Unused so far: for screens that ask which offers wait.
  get hasTask(): boolean {
    return this._offers.tasks.length > 0;
  }
  get headTask(): PopupTask | undefined {
    return this._offers.tasks[0];
  }
}
