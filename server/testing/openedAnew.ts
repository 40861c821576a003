// An open screen shows what it would show if it were opened now: a second one is opened beside it for a moment.

import type { FeatureId } from '../../src/base/ids';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { LayerManager } from '../../src/framework/panels/layerManager';
import type { GameCntlr } from '../../src/game/framework/gameCntlr';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { hosts, nameOf, pathOf, seenIn } from './screens';

/** What is written, pictured, chosen and grey, by its place. Clocks go on, and people talk about this and that. */
type Look = Map<string, string>;
const PASSES = /\d:\d\d|\d秒/;
/** What it says, but for clocks: those go on while one compares. */
export const textOf = ({ text }: UIObject): string | null => (PASSES.test(text ?? '') ? '' : text);
const lookOf = (ui: UIObject): Look =>
  new Map(
    [...seenIn(ui)].map((each) => {
      const pages = each instanceof UIComponent ? each.controllers.map((one) => one.selectedIndex) : [];
      const text = each.name === 'lb_tips' ? '' : textOf(each);
      return [pathOf(each), [text, each.icon, each.grayed, ...pages].join()];
    }),
  );

interface Open {
  id: FeatureId;
  cntlr: GameCntlr;
  data: unknown;
}
function openNow(): Open[] {
  const modules = GameModuleMgr.me;
  return modules.getModuleList().flatMap((id) => {
    const { cntlr } = modules.getModule<any>(id)!;
    return cntlr?.ui && !hosts.has(id) ? [{ id, cntlr, data: cntlr._data }] : [];
  });
}
function openBeside({ id, cntlr, data }: Open): GameCntlr {
  const twin: GameCntlr<any, any> = new (cntlr.constructor as any)();
  twin.setModuleID(id);
  twin.setService(GameModuleMgr.me.getModule(id)!.serivce);
  twin.startup();
  twin.buildUI();
  LayerManager.instance.get2dLayerByType(twin.view.layerType).addChild(twin.view.container);
  twin.show(data);
  return twin;
}
function takeAway(twin: GameCntlr): Look | null {
  const look = twin.ui && lookOf(twin.ui);
  twin.hide();
  twin.view.container.removeFromParent();
  return look;
}

/** Screens that show something else when they are opened anew, and why that is right. */
const MAY_DIFFER: Partial<Record<string, string>> = {
  Fashion: 'it opens with the outfit that is worn',
  GemWash: 'a washed gem has another number',
  SoldierStore: 'cards turn in a light',
  BodyEquipTips: 'a gem that was taken out leaves its place free',
};
interface Known {
  data: unknown;
  look: Look;
}
/** What each screen would show anew, since the server was asked last; at first it is new itself. */
const known = new Map<FeatureId, Known>();

function* differences(id: FeatureId, was: Look, now: Look, wasNew: Look, isNew: Look): Generator<string> {
  for (const place of new Set([...isNew.keys(), ...wasNew.keys()])) {
    const around = place.slice(0, place.lastIndexOf('/'));
    // What the player has chosen differs before, too.
    const wasSame = was.get(place) === wasNew.get(place) && was.has(around) && now.has(around);
    const [shown, wanted] = [now.get(place), isNew.get(place)];
    if (wasSame && wanted !== wasNew.get(place) && wanted !== shown)
      yield `${nameOf(id)}${place} still shows "${shown}", opened anew "${wanted}"`;
  }
}

/**
 * Call it before a press, its answer after it, and what that answers when time has passed: it tells what has changed on
 * screens that are opened anew, and not on the open ones.
 */
export function watchScreens(): (asked: boolean) => () => string[] {
  const before = new Map<FeatureId, Look>();
  for (const { id, cntlr, data } of openNow()) {
    const look = lookOf(cntlr.ui);
    before.set(id, look);
    if (known.get(id)?.data !== data || !known.has(id)) known.set(id, { data, look });
  }
  return (asked) => {
    if (!asked) return () => [];
    const pairs = openNow().map((open) => ({ ...open, twin: openBeside(open) }));
    return () => {
      const old = new Map(known);
      known.clear();
      return pairs.flatMap(({ id, cntlr, data, twin }) => {
        const look = takeAway(twin);
        if (!look || !cntlr.ui) return [];
        known.set(id, { data, look });
        const [was, wasNew] = [before.get(id), old.get(id)];
        if (!was || !wasNew || wasNew.data !== data || MAY_DIFFER[nameOf(id)]) return [];
        return [...differences(id, was, lookOf(cntlr.ui), wasNew.look, look)];
      });
    };
  };
}

/** Screens that differ though nobody has pressed anything, and why that is right. */
const NEVER_ALIKE: Partial<Record<string, string>> = {
  LotteryShow: 'its cards turn one after another',
  LotteryTreasure: 'whoever has skipped the show skips it again',
  WeeklyTargetScore: 'its points are counted up',
};
/**
 * Opens each screen with the first of its data, then with the last, and lets things happen meanwhile. Tells what it
 * shows otherwise than one that has seen none of this.
 */
export function* staleAfter(
  happenings: readonly (() => void)[],
  settle: () => void,
  screens: ReadonlyMap<FeatureId, readonly unknown[]>,
): Generator<string> {
  const modules = GameModuleMgr.me;
  for (const [id, all] of screens) {
    for (const data of [all[0], all.at(-1)]) {
      modules.closeModuleAll();
      modules.openUntyped(id, data);
    }
    for (const happens of happenings) {
      happens();
      settle();
      // What it was opened with may be gone.
      const open = openNow().find((each) => each.id === id);
      if (!open || NEVER_ALIKE[nameOf(id)]) continue;
      const twin = openBeside(open);
      settle();
      const [look, anew] = [lookOf(open.cntlr.ui), takeAway(twin)];
      for (const [place, shown] of look)
        if (anew && shown !== anew.get(place))
          yield `${nameOf(id)}${place} still shows "${shown}", opened anew "${anew.get(place)}"`;
    }
  }
}
