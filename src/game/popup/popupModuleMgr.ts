import type { AppEvent } from '../../base/events';
import type { FeatureIdOf } from '../../base/ids';
import { ModuleOpenData } from '../../data/featureData';
import { FeatureId } from '../../data/features';
import type { AsyncLoadPanel } from '../../framework/panels/asyncPanels';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { runAfterDeferredCode } from '../registry/deferredCode';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import type { ScreenArgs } from '../registry/screenArgs';
import type { ScreenName } from '../registry/screenTable';
import { ServiceMgr, serviceOf } from '../registry/serviceMgr';
import { oncePerFrame } from '../utils/timers';
import { type ModuleTask, type PanelTask, PopupQueue, type PopupTask } from './popupQueue';

/** Service whose dialog can open automatically, for example once a day, or after each defeat. */
interface OfferService extends ServiceBase {
  /** True if the dialog is due. Has no side effects. */
  readonly needPopup?: boolean;
  /** Called when the dialog has opened, also by a tap. Sets `needPopup` to false until the dialog is due again. */
  onPopupOpened?(): void;
}
interface Offer extends ModuleTask {
  /** Priority. Offers with a higher weight open first. */
  weight: number;
}
const MAX_WEIGHT = 999;

function isOfferAvailable(id: FeatureId): boolean {
  const modules = serviceOf('ModuleOpenService');
  const isUnlocked = modules.tryModuleOpen(id) || modules.checkOnWaitOpen(id);
  return isUnlocked && Boolean(ServiceMgr.me.getService<OfferService>(id)?.needPopup);
}
const createOffer = (moduleId: FeatureId, weight: number, openDialog: () => void): Offer => ({
  moduleId,
  weight,
  open() {
    // Checked again, because the player may have bought the offer while it was waiting.
    if (isOfferAvailable(moduleId)) openDialog();
  },
});
/** Returns all offers that could open automatically, in the order of their IDs. */
function findCandidates(): Offer[] {
  // `push` is the weight of a feature whose dialog opens automatically, and an empty string for the others.
  const offers = ModuleOpenData.getAllModuleList()
    .filter(({ id, push }) => push !== '' && id !== FeatureId.PushGift)
    .map(({ id, push }) => createOffer(id, Number(push), () => GameModuleMgr.me.openUntyped(id)));
  const packRow = ModuleOpenData.getInfoById(FeatureId.PushGift);
  const packWeight = packRow ? Number(packRow.push) : MAX_WEIGHT;
  // Opened by its service, because only the service knows which pack is new.
  offers.push(createOffer(FeatureId.PushGift, packWeight, () => serviceOf('PushGiftService').popupModule()));
  return offers.sort((a, b) => a.moduleId - b.moduleId);
}
function isOutsideBattle(): boolean {
  const battleService = serviceOf('BattleEventService');
  return (
    ['none', 'over', 'resultShown'].includes(battleService.stage) && !battleService.hasBattleForeground()
  );
}

const createPanelTask = (createPanel: () => AsyncLoadPanel): PanelTask => ({
  open(onClosed) {
    const panel = createPanel();
    panel.isAnnouncement = true;
    panel.showWithCallback(/* data */ null, onClosed);
  },
});
/** Marks the dialog of a module permanently, because it only opens as an announcement. */
function markAsAnnouncement(moduleId: FeatureId): void {
  runAfterDeferredCode(() => {
    const { view } = GameModuleMgr.me.getModule(moduleId)?.cntlr ?? {};
    if (view) view.isAnnouncement = true;
  });
}

/** Decides which dialogs open automatically, and when. */
export class PopupModuleMgr {
  private static _me: PopupModuleMgr | null = null;
  static get me(): PopupModuleMgr {
    return (PopupModuleMgr._me ??= new PopupModuleMgr());
  }
  private readonly _candidates = findCandidates();
  /** Rewards and other announcements. They open above any screen, even above the offer that was just bought. */
  private readonly _announcements: PopupQueue;
  /** Offers by priority. They wait until the player is in the lobby, and all announcements are closed. */
  private readonly _offers: PopupQueue<Offer>;
  /** Page of the lobby on which the offers started. */
  private _startPage: FeatureId | undefined;

  constructor() {
    this._announcements = new PopupQueue(isOutsideBattle, /* onEmpty */ () => this._offers.start());
    this._offers = new PopupQueue<Offer>(() => this.canShowOffer());
    serviceOf('ModuleOpenService').on('SHOW_MODULE_OPEN', () => this.startPopup());
    // Pending offers open as soon as the player has closed a result, or returned to the start page.
    const startOffers = oncePerFrame(() => this._offers.start());
    GameModuleMgr.me.on(ModuleEvent.CLOSE, startOffers);
    GameModuleMgr.me.on(ModuleEvent.OPEN, ({ data: id }: AppEvent<FeatureId>) => {
      startOffers();
      // The queues receive the event first, and may have closed the dialog again.
      if (GameModuleMgr.me.isOpen(id)) ServiceMgr.me.getService<OfferService>(id)?.onPopupOpened?.();
    });
  }
  get isShowingAnnouncement(): boolean {
    return this._announcements.isRunning;
  }
  /** True while offers are shown. False while they wait for the player to return. */
  get isShowingOffer(): boolean {
    return this._offers.isRunning;
  }
  private canShowOffer(): boolean {
    return (
      serviceOf('BattleEventService').stage === 'none' &&
      this.isOnStartPage &&
      !this._announcements.isRunning &&
      // Finished research will be announced soon, which comes before offers.
      !serviceOf('FurnaceService').hasEndedResearch
    );
  }
  /** True while the player is where the offers started. If one has led him elsewhere, the next one waits. */
  private get isOnStartPage(): boolean {
    const allowedIds = [
      FeatureId.Lobby,
      FeatureId.WeeklyTargetScore, // A brief message over the current screen.
      this._startPage,
      this._offers.tasks[0]?.moduleId,
    ];
    return GameModuleMgr.me.getModuleList().every((id) => allowedIds.includes(id));
  }

  /** Announces a reward or other news, with a module and its data, or with a panel that the callback creates. */
  showAnnouncement<Name extends ScreenName>(moduleId: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): void;
  showAnnouncement(createPanel: () => AsyncLoadPanel): void;
  showAnnouncement(target: FeatureId | (() => AsyncLoadPanel), data: unknown = null): void {
    if (typeof target === 'function') this._announcements.tasks.push(createPanelTask(target));
    else {
      markAsAnnouncement(target);
      const open = () => GameModuleMgr.me.openUntyped(target, data);
      this._announcements.tasks.push({ moduleId: target, open });
    }
    this._announcements.start();
  }

  /** Opens the offers that are due, while the player stays on this page of the lobby. Defaults to the current page. */
  startPopup(page = GameModuleMgr.me.getModule(FeatureId.Lobby)?.child?.moduleID): void {
    this._startPage = page;
    this.buildQueue();
    if (!this._offers.isRunning) this._offers.tasks.sort((a, b) => b.weight - a.weight);
    this._announcements.start();
    this._offers.start();
  }
  private buildQueue(): void {
    for (const offer of this._candidates)
      if (!this._offers.tasks.includes(offer) && isOfferAvailable(offer.moduleId))
        this._offers.tasks.push(offer);
  }

  // All below is unused so far, meant for screens that show the pending offers.
  get hasTask(): boolean {
    return this._offers.tasks.length > 0;
  }
  get headTask(): PopupTask | undefined {
    return this._offers.tasks[0];
  }
}
