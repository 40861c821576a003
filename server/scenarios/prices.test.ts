// A player with exactly the displayed price can buy, up to the limit and not beyond it.

import { expect, it, vi } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import type { Frame } from '../../src/base/socketFrames';
import { HOUSE } from '../../src/data/careers';
import { CastleData } from '../../src/data/castleData';
import { castleFeatures, FeatureId } from '../../src/data/features';
import { Item } from '../../src/data/items';
import { Camps, countedMaterials, Heroes, Level, Research, Shops } from '../../src/data/storedValues';
import { rowsOf, splitList } from '../../src/data/tables';
import { PointerType } from '../../src/engine/display/pointer';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { PopupModuleMgr } from '../../src/game/popup/popupModuleMgr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { ShopGoodsComp } from '../../src/game/ui/Shop';
import { StringUtils } from '../../src/game/utils/stringUtils';
import { grant } from '../rules/common/materials';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';
import { click, openScreens, visibleObjectsIn } from '../testing/screens';
import { getShownPrice } from '../testing/shownPrice';

const PLENTY = 1e9;
/** Stamina and pickaxes regenerate during the test. */
const GROWING = [`2:${Item.pickaxe}`, `2:${Item.stamina}`];
/** Upper bound of all limits. Unlimited goods are bought `UNLIMITED_PURCHASES` times. */
const MAX_PURCHASES = 200;
const UNLIMITED_PURCHASES = 3;

// Show exact amounts instead of rounded ones.
vi.spyOn(StringUtils, 'processCountStrChinese').mockImplementation(String);
const game = createTestGame();
game.change(({ player }) => player.set(Level.lastWonLevel, getLastLevel()));
game.ask('ShopRefresh', { shopId: 1 });
const client = startClient(game);
openScreens(game);
// Announcements would cover the buttons.
vi.spyOn(PopupModuleMgr.me, 'showAnnouncement').mockImplementation(() => {});
GameModuleMgr.me.openModule(FeatureId.Lobby);
client.wait();

const setMoney = (price: string): void =>
  game.change((context) => {
    for (const storedCounts of Object.values(countedMaterials))
      for (const id of context.player.ids(storedCounts!)) context.player.set(storedCounts!.byId(id), 0);
    grant(context, price);
  });
const materialsOf = (price: string): string[] => splitList(price).map((part) => part.replace(/:\d+$/, ''));
/** Returns the remaining amounts of the price's materials. */
const getRemaining = (price: string): string =>
  getOwnedMaterials()
    .filter((part) => materialsOf(price).includes(materialsOf(part)[0]))
    .join('#');
const getOwnedMaterials = (): string[] =>
  Object.entries(countedMaterials).flatMap(([type, storedCounts]) =>
    game.player
      .entries(storedCounts!)
      .flatMap(([id, count]) =>
        count > 0 && !GROWING.includes(`${type}:${id}`) ? `${type}:${id}:${count}` : [],
      ),
  );
const grantEverything = (): void =>
  setMoney(
    [
      ...rowsOf('basicCurrency').map(({ id }) => `1:${id}:${PLENTY}`),
      ...rowsOf('basicItems').map(({ id }) => `2:${id}:${PLENTY}`),
    ].join('#'),
  );
const isRejected = ({ id, channel, body }: Frame): boolean =>
  new ByteReader(game.send({ id, channel, body, key: 0 }).at(-1)!.body).readInt() < 0;
const getScreen = (id: FeatureId): any => GameModuleMgr.me.getModule(id)!.cntlr!.ui;

interface PriceCheck {
  name: string;
  open: () => void;
  button: () => UIObject | null;
  /** Called before each purchase, to meet requirements other than the price. */
  prepare?: () => void;
  hasLimit?: boolean;
  /** True for chests, which may contain money. */
  isBox?: boolean;
}
/** Taps with one unit less than the price. Returns whether the client leaves it to the server to refuse. */
function requestsUnaffordable({ open, button, prepare }: PriceCheck): boolean {
  prepare?.();
  open();
  const at = button();
  const price = at && getShownPrice(at);
  if (!price) return false;
  setMoney(price.replace(/\d+$/, (amount) => String(Number(amount) - 1)));
  client.wait();
  client.rejected.length = 0;
  click(at);
  client.wait();
  GameModuleMgr.me.closeModuleAll();
  return client.rejected.length > 0;
}
/** Buys until the button shows an error, and returns all errors. */
function faultsOf(check: PriceCheck): string[] {
  const { name, open, button, prepare, hasLimit = true, isBox = false } = check;
  if (requestsUnaffordable(check)) return [`${name} can be tapped without enough money`];
  let last: Frame | undefined;
  for (let count = 1; count <= (hasLimit ? MAX_PURCHASES : UNLIMITED_PURCHASES); count++) {
    prepare?.();
    open();
    const at = button();
    const price = at && getShownPrice(at);
    if (!at || !price) break;
    setMoney(price);
    client.wait();
    client.sent.length = client.rejected.length = 0;
    click(at);
    client.wait();
    const remaining = getRemaining(price);
    if (client.sent.length === 0) break;
    if (client.rejected.length > 0 || (remaining !== '' && !isBox))
      return [`${name} ${count}: shows ${price}, but leaves ${remaining}`];
    last = client.sent[0];
  }
  if (!last) return [`${name} is not sold`];
  grantEverything();
  prepare?.();
  return hasLimit && !isRejected(last) ? [`${name} is sold beyond its limit`] : [];
}
const createOpener = (id: FeatureId, data?: unknown) => (): void => {
  if (!GameModuleMgr.me.isOpen(id)) GameModuleMgr.me.openUntyped(id, data);
};
function check(checks: PriceCheck[]): void {
  const faults = checks.flatMap((seller) => {
    GameModuleMgr.me.closeModuleAll();
    return faultsOf(seller);
  });
  expect(faults).toEqual([]);
}

it('quick taps on a slow network each buy a level, as long as the player can pay', () => {
  game.change(({ player }) => {
    player.state.level = 99;
    player.pushPublicField(6, '99');
  });
  const skill = CastleData.getUnitUnlockCfgList(HOUSE).find((row) => row.unlockSkill && row.unlockLv <= 1);
  const checks: [FeatureId, unknown, (ui: any) => UIObject][] = [
    [FeatureId.CastleUpgrade, serviceOf('CastleService').castleMapInfo[1], (ui) => ui.btn_lv_up],
    [FeatureId.CastleUpgradeSkill, skill, (ui) => ui.btn_battle],
    [FeatureId.AdventureBuildings, 4, (ui) => ui.btn_upgrade],
    [
      FeatureId.BodyEquipTips,
      serviceOf('EquipService').getBodyEquips()[0],
      (ui) => ui.comp_prop.btn_strengthen,
    ],
  ];
  const steps = checks.map(([id, data, button]) => {
    GameModuleMgr.me.closeModuleAll();
    grantEverything();
    createOpener(id, data)();
    const tap = (times: number): number => {
      client.sent.length = client.rejected.length = 0;
      const at = button(getScreen(id));
      client.late(
        () => {
          for (let i = 0; i < times; i++) click(at);
        },
        () => {},
      );
      client.wait();
      expect(client.rejected).toEqual([]);
      return client.sent.length;
    };
    const raised = tap(5);
    setMoney(getShownPrice(button(getScreen(id))));
    client.wait();
    return [raised, tap(2)];
  });
  expect(steps).toEqual(checks.map(() => [5, 1]));
});

it('camps, the house and its skills', () => {
  const { castleMapInfo, castleNameMap } = serviceOf('CastleService');
  check(
    Object.keys(castleFeatures).map((id) => ({
      name: castleNameMap[Number(id)],
      open: createOpener(FeatureId.CastleUpgrade, castleMapInfo[Number(id)]),
      button: () => getScreen(FeatureId.CastleUpgrade).btn_lv_up,
    })),
  );
  expect(game.player.get(Camps.byId(HOUSE)).campLevel).toBe(CastleData.castleBuildingsCfg(HOUSE)!.campLvMax);
  check(
    CastleData.getUnitUnlockCfgList(HOUSE)
      .filter(({ unlockSkill }) => unlockSkill)
      .map((row) => ({
        name: `skill ${row.id}`,
        open: createOpener(FeatureId.CastleUpgradeSkill, row),
        button: () => getScreen(FeatureId.CastleUpgradeSkill).btn_battle,
      })),
  );
});

it('outposts, equipment slots and stars of heroes', () => {
  const outposts = serviceOf('AdventureService').ventureHouseList.sort(
    (a, b) => b.adventureId - a.adventureId,
  );
  game.change(({ player }) => {
    player.state.level = 99;
    player.pushPublicField(6, '99');
  });
  check(
    outposts.map(({ adventureId }) => ({
      name: `outpost ${adventureId}`,
      open: createOpener(FeatureId.AdventureBuildings, adventureId),
      button: () => getScreen(FeatureId.AdventureBuildings).btn_upgrade,
    })),
  );
  check(
    serviceOf('EquipService')
      .getBodyEquips()
      .map((piece) => ({
        name: piece.material.name,
        open: createOpener(FeatureId.BodyEquipTips, piece),
        button: () => getScreen(FeatureId.BodyEquipTips).comp_prop.btn_strengthen,
      })),
  );
  check(
    serviceOf('HeroService').allHeroList.map((hero) => ({
      name: hero.material.name,
      open: createOpener(FeatureId.HeroStarUpgrade, hero),
      button: () => getScreen(FeatureId.HeroStarUpgrade).btn_star_up,
      prepare: () =>
        game.change(({ player }) => {
          const storedHero = player.get(Heroes.byId(hero.gId))!;
          player.set(Heroes.byId(hero.gId), {
            ...storedHero,
            heroPiece: hero.upgradeCondition?.needPiece ?? 999,
          });
        }),
    })),
  );
});

it.each([FeatureId.FurnaceEco, FeatureId.FurnaceBattle])('research of page %i', (id) => {
  const branch = id === FeatureId.FurnaceEco ? 1 : 2;
  const rows = serviceOf('FurnaceService')
    .getAllResearchList()
    .filter((row) => row.branch === branch);
  const finish = (): void => {
    game.change(({ player }) => player.set(Research.finishTime(branch), 1));
    game.ask('ForgeUpgradeEnd');
  };
  const choose = (index: number) => (): void => {
    createOpener(id)();
    click(visibleObjectsIn(getScreen(id).gp_list).filter((each) => each.has(PointerType.CLICK))[index]);
  };
  check(
    rows.map(({ name }, index) => ({
      name,
      open: choose(index),
      button: () => getScreen(id).btn_fuse,
      prepare: finish,
    })),
  );
});

it('goods of the shops', () => {
  const cellOf = (goods: number): ShopGoodsComp | undefined =>
    visibleObjectsIn(getScreen(FeatureId.Shop)).find(
      (each): each is ShopGoodsComp =>
        each instanceof ShopGoodsComp && (each.cntlr!.data as { id: number } | undefined)?.id === goods,
    );
  const restock = (): void =>
    game.change(({ player }) => {
      for (const [id, shop] of player.entries(Shops)) {
        const bought = Object.entries(shop.shopItemBuyInfoMap);
        const shopItemBuyInfoMap = Object.fromEntries(
          bought.map(([at, info]) => [at, { ...info, buyTime: 0 }]),
        );
        player.set(Shops.byId(id), { ...shop, shopItemBuyInfoMap });
      }
    });
  const priced = rowsOf('shopItemsSetting').filter(({ needItems }) => needItems.includes(':'));
  check(
    priced.map(({ id, itemsId, buyLimit }) => ({
      name: `goods ${id} ${itemsId}`,
      open() {
        createOpener(FeatureId.Shop)();
        GameModuleMgr.me.closeModule(FeatureId.BuyGoods);
        // Free purchases come first.
        for (let free = 0; free < 3 && !GameModuleMgr.me.isOpen(FeatureId.BuyGoods); free++) {
          const cell = cellOf(id);
          if (cell) click(cell.btn_buy);
        }
        // Buy two pieces, unless only one is left.
        if (GameModuleMgr.me.isOpen(FeatureId.BuyGoods))
          click(getScreen(FeatureId.BuyGoods).comp_buy.comp_input.btn_add);
      },
      button: () =>
        GameModuleMgr.me.isOpen(FeatureId.BuyGoods) ? getScreen(FeatureId.BuyGoods).comp_buy.btn_buy : null,
      prepare: restock,
      hasLimit: buyLimit >= 0,
      isBox: itemsId.startsWith('3:'),
    })),
  );
});
