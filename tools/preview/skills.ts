// Skills as they are seen on the field: a row of moments from the one in which somebody uses them.

import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import type { CampId } from '../../src/base/ids';
import { randInfo } from '../../src/base/randomUtil';
import { BattleModeFactory } from '../../src/battle/core/scene/battleCommands';
import { ENEMY, otherCamp, PLAYER } from '../../src/battle/define/camps';
import type { RoleInfoRecord } from '../../src/battle/define/info/roleRecord';
import { AIType } from '../../src/battle/define/info/roleRecord';
import { skillOf } from '../../src/battle/mode/fighters';
import { prepareBattles } from '../../src/battle/mode/runBattle';
import { PveSummonerRefreshPlugin } from '../../src/battle/mode/summonPlugins';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../src/battle/model/battleGeneralUtils';
import { ModeType } from '../../src/data/modeType';
import { Attr } from '../../src/data/props';
import { rowsOf } from '../../src/data/tables';
import { Node } from '../../src/engine/display/node';
import { UILoader } from '../../src/engine/ui/uiLoader';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { installAvatarMaker } from '../../src/game/battle/avatar/roleAvatar';
import { registerPreviewMode } from '../../src/game/battle/previewMode';
import { fighterRole } from '../battle/teams';

const MOMENTS = 8;
const EVERY_MS = 150;
const FRAME_MS = 1000 / 60;
/** By then everybody has arrived, and has chosen whom to fight. */
const READY_MS = 900;

const MIDDLE = { x: 293, y: 430 };
/** The part of the field that is drawn, around its middle. */
const SEEN = { width: 240, height: 400 };
/** The fighters of a side: where they stand, seen from its first one, and who they are as heroes and as monsters. */
const GROUP: [x: number, y: number, hero: number, monster: number][] = [
  [0, 0, 101, 2001],
  [-45, 12, 201, 2002],
  [45, 8, 301, 2008],
  [0, 62, 501, 2010],
];
const STRENGTH = { level: 10, star: 16 };
const HP = 300_000;
/** Id of the one who uses the skill. Not 1: for the other side that is -1, which shots take for nobody. */
const USER = 5;

/** Skills without an owner are shown by the first career's second hero, those of a career by its own. */
function fighterOf(skill: number): number {
  const owner = Math.floor(skill / 10);
  if (skill < 6000 || skill > 20000) return owner;
  const career = skill < 7000 ? owner % 10 : skill < 7900 ? Math.floor(skill / 100) % 10 : 1;
  return 100 * career + 2;
}

function rolesOf(skill: number, reach: number): RoleInfoRecord[] {
  const fighter = fighterOf(skill);
  const camp = fighter > 2000 ? ENEMY : PLAYER;
  const ahead = camp === PLAYER ? -1 : 1;
  const far = Math.min(0.8 * (reach || 75), 200);
  const stand = (
    id: number,
    side: CampId,
    entity: number,
    x: number,
    y: number,
    hurt = 1,
  ): RoleInfoRecord => {
    const role = fighterRole(id, STRENGTH, side, side === PLAYER ? entity : -entity);
    Object.assign(role.baseInfo, { x: MIDDLE.x + x, y: MIDDLE.y + ahead * y });
    const values = role.propInfo.propValues;
    values[Attr.maxHp] = HP;
    values[Attr.hp] = HP * hurt;
    role.baseInfo.aiType = AIType.standsFirm;
    role.skillInfo = { skillInfoList: [] };
    return role;
  };
  const user = stand(fighter, camp, USER, 0, -far / 2, 0.5);
  // So late that the skill is never used by itself.
  user.skillInfo!.skillInfoList.push({ ...skillOf(skill), initSkillCD: 60_000 });
  return [
    user,
    ...GROUP.map(([x, y, hero, monster], i) =>
      stand(camp === PLAYER ? monster : hero, otherCamp(camp), 10 + i, x, far / 2 + y),
    ),
    ...GROUP.slice(1, 3).map(([x, y, hero, monster], i) =>
      stand(camp === PLAYER ? hero : monster, camp, 20 + i, 1.3 * x, -far / 2 - 40 - y, 0.5),
    ),
  ];
}

/** Draws the moments of a skill, and answers the address of the picture. Null when there is no such skill. */
export async function drawSkill(id: number): Promise<string | null> {
  const row = rowsOf('skillBase').find((each) => each.id === id);
  if (!row) return null;
  prepareBattles();
  installAvatarMaker();
  registerPreviewMode();
  const { stage } = LayerManager.instance;
  const field = stage.addChild(new Node());
  const ground = new UILoader();
  ground.url = 'res/img/battlebg/bg1.jpg';
  field.addChild(ground.displayObject);
  const place = field.addChild(new Node());
  // What is seen lies in the upper left corner.
  [place.x, place.y] = [
    SEEN.width / 2 - MIDDLE.x + FIELD_WIDTH / 2,
    SEEN.height / 2 - MIDDLE.y + FIELD_HEIGHT / 2,
  ];
  [ground.x, ground.y] = [SEEN.width / 2 - stage.width / 2, -800];

  // Time passes only here.
  const { onFrame } = stage;
  const clock = performance.now;
  let now = performance.now();
  stage.onFrame = () => {};
  performance.now = () => now;
  const pass = async (ms: number): Promise<void> => {
    for (let left = ms; left > 0; left -= FRAME_MS) {
      now += FRAME_MS;
      EnterFrameDispatcher.instance.tick(now);
      while (AssetManager.instance.isLoading) await new Promise((done) => setTimeout(done, 5));
    }
  };

  const scene = BattleModeFactory.buildBattleScene(ModeType.preview);
  const entered = new Promise((done) => scene.on('enterSceneSucc', done, place));
  const roles = rolesOf(id, row.attackRange);
  const camp = (campId: CampId) => ({
    campId,
    teamId: campId,
    userId: campId === PLAYER ? 1 : -1,
    roleInfoList: roles.filter(({ baseInfo }) => baseInfo.campId === campId),
  });
  scene.enterBattle({
    modeType: ModeType.preview,
    battleId: 1,
    uiParent: place,
    randInfo: randInfo(7),
    campInfo: { [PLAYER]: camp(PLAYER), [ENEMY]: camp(ENEMY) },
  });
  await entered;
  new PveSummonerRefreshPlugin(scene.battleModel).onActive();
  await pass(READY_MS);
  const [user, target] = roles;
  const [skill] = scene.battleModel.getModel('skillModel').getRoleAllSkillInfo(user.baseInfo.id);
  skill.skillCD = 0;
  const { x, y } = target.baseInfo;
  if (skill.isPassive || !skill.useSkill({ pos: { x, y } }))
    console.error(`${id} works by itself: nobody uses it`);

  const sharp = stage.canvas.width / stage.width;
  const [width, height] = [SEEN.width * sharp, SEEN.height * sharp];
  const sheet = document.createElement('canvas');
  [sheet.width, sheet.height] = [MOMENTS * width, height];
  for (let i = 0; i < MOMENTS; i++) {
    await pass(EVERY_MS);
    stage.render();
    sheet.getContext('2d')!.drawImage(stage.canvas, 0, 0, width, height, i * width, 0, width, height);
  }
  scene.dispose();
  field.destroy();
  stage.onFrame = onFrame;
  performance.now = clock;
  return sheet.toDataURL();
}
