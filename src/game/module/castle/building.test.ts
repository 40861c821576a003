import { expect, it } from 'vitest';
import { createCampInfo } from '../../../../server/rules/battle/playerCamp';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { SpecialJob } from '../../../battle/define/info/roleRecord';
import { HOUSE } from '../../../data/careers';
import { CastleData } from '../../../data/castleData';
import { FeatureId } from '../../../data/features';
import { Camps, Level } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { CastleUpgradeCampItem, CastleUpgradeMain } from '../../ui/CastleUpgrade';
import { castleService, formatSkillText } from './skillRows';

const game = createTestGame();
game.change(({ player }) => {
  player.set(Level.lastWonLevel, 40);
  player.set(Camps.byId(HOUSE), { campLevel: 20, campType: 601, unlockTypeList: [601, 602, 603] });
});
const client = startClient(game);
openScreens(game);

/** Returns the descriptions of the house's skills in the next battle. */
function getBattleSkills(): string[] {
  const house = createCampInfo(game.player).roleInfoList!.find(
    ({ defineData }) => defineData.roleJob === SpecialJob.house,
  )!;
  const skills = house.skillInfo!.skillInfoList.map(({ skillId }) => String(skillId));
  return CastleData.getUnitUnlockCfgList(HOUSE)
    .filter(({ unlockSkill }) => skills.includes(unlockSkill))
    .map((row) => formatSkillText(row, 1));
}

it('each form of the house shows the skills as active that it has in battle', () => {
  GameModuleMgr.me.openUntyped(FeatureId.CastleUpgrade, castleService().findBuildingInfo(HOUSE));
  const ui = GameModuleMgr.me.getModule(FeatureId.CastleUpgrade)!.cntlr!.ui as CastleUpgradeMain;
  const getActiveSkills = (): string[] =>
    (ui.list_eff2.children as CastleUpgradeCampItem[])
      .filter(({ btn_camp }) => !btn_camp.grayed)
      .map(({ lb_telent }) => lb_telent.text);
  const counts = [1, 2, 3].map(() => {
    client.wait();
    expect(getActiveSkills()).toEqual(getBattleSkills());
    const { length } = getActiveSkills();
    click(ui.btn_r);
    click(ui.btn_battle);
    return length;
  });
  expect(counts).toEqual([3, 4, 4]);
});
