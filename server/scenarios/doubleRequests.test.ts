// Taps everything twice before the response arrives, and continues on other screens.

import { expect, it, vi } from 'vitest';
import { setErrorSink } from '../../src/base/report';
import { FeatureId } from '../../src/data/features';
import { Outposts, PlayerValues, TaskProgress, Teams } from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { playerSetups } from '../../tools/screens/players';
import { grant } from '../rules/common/materials';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { click, openScreens } from '../testing/screens';
import { clickEverything } from '../testing/screenTour';

const modules = GameModuleMgr.me;
const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});

const openScreen = (id: FeatureId, data?: unknown): any => {
  modules.closeModuleAll();
  modules.openUntyped(id, data);
  client.wait();
  return modules.getModule<any>(id).cntlr.ui;
};
const tapQuickly = (...buttons: UIObject[]): void =>
  client.late(
    () => buttons.forEach(click),
    () => {},
  );

it('each tap uses the state after the previous one', () => {
  modules.openModule(FeatureId.Lobby);
  const outpost = Outposts.byId(1);
  const team = Teams.byId(0);
  game.change((context) => {
    for (const { id } of rowsOf('taskType')) context.player.set(TaskProgress.byId(id), 100);
    for (const { id } of rowsOf('fightSkillItems').slice(-3)) grant(context, `7:${id}:1`);
  });
  const [tactic, ...others] = serviceOf('HeroTacticsService').tacticsInfoList.filter(({ unlock }) => unlock);
  game.change(({ player }) => {
    player.set(outpost, { ...player.get(outpost)!, sendTaskHero: {} });
    player.set(team, { ...player.get(team), skillList: others.slice(0, 2).map(({ id }) => id) });
  });
  tapQuickly(...openScreen(FeatureId.AdventureHeroDispatch, 1).listHeroAll.children.slice(0, 2));
  expect(Object.keys(game.player.get(outpost)!.sendTaskHero)).toHaveLength(2);

  const [currentTeam, otherTeam] = openScreen(FeatureId.Hero).list_team.children;
  tapQuickly(otherTeam, currentTeam);
  expect(game.player.get(PlayerValues.selectedTeam)).toBe(0);

  const { btn_up } = openScreen(FeatureId.TacticsUpgrade, tactic);
  tapQuickly(btn_up, btn_up);
  expect(game.player.get(team).skillList).toHaveLength(3);
  expect(modules.isOpen(FeatureId.TacticsUpForamtion)).toBe(false);
});

/** Buttons that use up the item of their dialog. */
const CLOSING_BUTTONS = /btn_(pay|buy|recycle)$/;

it("double taps aren't rejected, and screens that were opened before the response stay open", () => {
  const faults: string[] = [];
  let buttonName = '';
  setErrorSink(
    (title, error) => void faults.push(`${buttonName}: ${title} ${(error as Error)?.stack ?? ''}`),
  );
  clickEverything(
    FeatureId.Lobby,
    () => client.wait(),
    (name, _button, press) => {
      buttonName = name;
      let open: FeatureId[] = [];
      client.rejected.length = client.sent.length = 0;
      client.late(
        () => {
          press();
          // Otherwise the second tap would close the dialog that the first one has opened.
          if (client.sent.length > 0) press();
        },
        () => {
          open = [...modules.getModuleList()];
          const data = open.map((id) => modules.getModule<any>(id).cntlr._data);
          modules.closeModuleAll();
          open.forEach((id, i) => void modules.openUntyped(id, data[i]));
        },
      );
      for (const rejected of client.rejected) faults.push(`${name}: ${rejected}`);
      for (const id of open)
        if (!modules.isOpen(id) && !CLOSING_BUTTONS.test(name)) faults.push(`${name} closes ${id}`);
      client.wait();
    },
  );
  expect(faults).toEqual([]);
});
