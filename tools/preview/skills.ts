// Previews a skill on the battlefield, as a row of frames from the moment of its use.

import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import type { CampId } from '../../src/base/ids';
import { randInfo } from '../../src/base/randomUtil';
import { BattleModeFactory } from '../../src/battle/core/scene/battleCommands';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { ENEMY_CAMP, otherCamp, PLAYER_CAMP } from '../../src/battle/define/camps';
import type { RoleInfoRecord } from '../../src/battle/define/info/roleRecord';
import { AIType } from '../../src/battle/define/info/roleRecord';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { registerActionsAndModes } from '../../src/battle/mode/runBattle';
import { PveSummonerRefreshPlugin } from '../../src/battle/mode/summonPlugins';
import { FIELD_HEIGHT, FIELD_WIDTH } from '../../src/battle/model/battleGeneralUtils';
import { ModeType } from '../../src/data/modeType';
import { Attr } from '../../src/data/props';
import { rowsOf } from '../../src/data/tables';
import { Node } from '../../src/engine/display/node';
import { UIDynamicImage } from '../../src/engine/ui/uiDynamicImage';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { installAvatarBackend } from '../../src/game/avatar/roleAvatar';
import { registerPreviewMode } from '../../src/unshipped/battle/previewMode';
import { createFighterRole } from '../battle/teams';

const FRAME_COUNT = 8;
/** Time between two captured frames. */
const INTERVAL_MS = 150;
/** Duration of the frames that the game runs in between. */
const FRAME_MS = 1000 / 60;
/** After this time all roles have appeared and selected a target. */
const READY_MS = 900;

/** Position on the battlefield around which the roles stand. */
const VIEW_CENTER = { x: 293, y: 430 };
/** Size of the visible area around `VIEW_CENTER`. */
const VISIBLE_AREA = { width: 240, height: 400 };
/** Roles of a side: their offset from the first one, and the hero or monster that stands there. */
const FORMATION = [
  { x: 0, y: 0, hero: 101, monster: 2001 },
  { x: -45, y: 12, hero: 201, monster: 2002 },
  { x: 45, y: 8, hero: 301, monster: 2008 },
  { x: 0, y: 62, hero: 501, monster: 2010 },
];
const HERO_PROGRESS = { level: 10, star: 16 };
/** Heroes have lower IDs than monsters. */
const FIRST_MONSTER_ID = 2001;
/** High enough that no role dies. */
const HP = 300_000;
/** Role IDs. None is 1, because enemies have negative IDs, and bullets treat -1 as "no target". */
const CASTER_ID = 5;
const FIRST_OPPONENT_ID = 10;
const FIRST_ALLY_ID = 20;

/** Returns the hero or monster that uses the skill. Skills of careers and tactics have no owner. */
function casterOf(skillId: number): number {
  const heroOfCareer = (career: number): number => 100 * career + 2;
  // The skills of heroes and monsters start with their ID: 1023 is a skill of hero 102.
  if (skillId < 6000 || skillId > 20000) return Math.floor(skillId / 10);
  // 6020 and 7204 are skills of career 2. All careers have 6001.
  if (skillId < 7000) return heroOfCareer(Math.floor(skillId / 10) % 10 || 1);
  if (skillId < 7900) return heroOfCareer(Math.floor(skillId / 100) % 10);
  return heroOfCareer(1);
}

interface DemoRole {
  /** Hero or monster. */
  defineId: number;
  campId: CampId;
  roleId: number;
  /** Position relative to the centre. `y` increases from the caster towards the opponents. */
  x: number;
  y: number;
  hpFraction: number;
}

/** Creates a role that doesn't move and has no skills. `direction` is 1 if the caster attacks downwards, else -1. */
function createRole(
  { defineId, campId, roleId, x, y, hpFraction }: DemoRole,
  direction: 1 | -1,
): RoleInfoRecord {
  const signedRoleId = campId === PLAYER_CAMP ? roleId : -roleId;
  const role = createFighterRole(defineId, HERO_PROGRESS, campId, signedRoleId);
  Object.assign(role.baseInfo, { x: VIEW_CENTER.x + x, y: VIEW_CENTER.y + direction * y });
  const values = role.propInfo.propValues;
  values[Attr.maxHp] = HP;
  values[Attr.hp] = HP * hpFraction;
  role.baseInfo.aiType = AIType.stationaryUninterruptible;
  role.skillInfo = { skillInfoList: [] };
  return role;
}

/** Creates the caster, four opponents within its range, and two wounded allies behind it. */
function createDemoRoles(skillId: number, range: number): RoleInfoRecord[] {
  const casterDefineId = casterOf(skillId);
  const camp = casterDefineId >= FIRST_MONSTER_ID ? ENEMY_CAMP : PLAYER_CAMP;
  const opponentCamp = otherCamp(camp);
  const defineIdIn = (campId: CampId, { hero, monster }: (typeof FORMATION)[number]): number =>
    campId === PLAYER_CAMP ? hero : monster;
  // Distance between caster and target. Skills without a range count as melee attacks.
  const distance = Math.min(0.8 * (range || 75), 200);
  const casterY = -distance / 2;

  const demoRoles: DemoRole[] = [
    { defineId: casterDefineId, campId: camp, roleId: CASTER_ID, x: 0, y: casterY, hpFraction: 0.5 },
    ...FORMATION.map((member, i) => ({
      defineId: defineIdIn(opponentCamp, member),
      campId: opponentCamp,
      roleId: FIRST_OPPONENT_ID + i,
      x: member.x,
      y: distance / 2 + member.y,
      hpFraction: 1,
    })),
    ...FORMATION.slice(1, 3).map((member, i) => ({
      defineId: defineIdIn(camp, member),
      campId: camp,
      roleId: FIRST_ALLY_ID + i,
      x: 1.3 * member.x,
      y: casterY - 40 - member.y,
      hpFraction: 0.5,
    })),
  ];
  // The player's camp is at the bottom and attacks upwards.
  const direction = camp === PLAYER_CAMP ? -1 : 1;
  const roles = demoRoles.map((role) => createRole(role, direction));
  // A long cooldown prevents the AI from using the skill.
  roles[0].skillInfo!.skillInfoList.push({ ...createSkillRecord(skillId), initSkillCD: 60_000 });
  return roles;
}

/** Adds a field to the stage: the background, and a layer for the roles, with the visible area in the top left corner. */
function createField(): { field: Node; battleLayer: Node } {
  const { stage } = LayerManager.instance;
  const field = stage.addChild(new Node());
  const background = new UIDynamicImage();
  background.url = 'res/img/battlebg/bg1.jpg';
  background.x = VISIBLE_AREA.width / 2 - stage.width / 2;
  background.y = -800;
  field.addChild(background.displayObject);
  const battleLayer = field.addChild(new Node());
  // The preview mode centres the battlefield at the origin of its layer.
  battleLayer.x = VISIBLE_AREA.width / 2 - (VIEW_CENTER.x - FIELD_WIDTH / 2);
  battleLayer.y = VISIBLE_AREA.height / 2 - (VIEW_CENTER.y - FIELD_HEIGHT / 2);
  return { field, battleLayer };
}

interface ManualClock {
  /** Runs the game for this time, and waits for the files that it loads. */
  advance(ms: number): Promise<void>;
  /** Lets the game run in real time again. */
  release(): void;
}

/** Stops the game. Time only passes in `advance`, however long loading and rendering take. */
function stopClock(): ManualClock {
  const { stage } = LayerManager.instance;
  const { onFrame } = stage;
  const originalNow = performance.now;
  let now = performance.now();
  stage.onFrame = () => {};
  performance.now = () => now;
  return {
    async advance(ms) {
      for (let remaining = ms; remaining > 0; remaining -= FRAME_MS) {
        now += FRAME_MS;
        EnterFrameDispatcher.instance.tick(now);
        while (AssetManager.instance.isLoading) await new Promise((resolve) => setTimeout(resolve, 5));
      }
    },
    release() {
      stage.onFrame = onFrame;
      performance.now = originalNow;
    },
  };
}

/** Starts a battle between the roles, which are drawn on the layer. */
async function startBattle(roles: RoleInfoRecord[], battleLayer: Node): Promise<BattleScene> {
  const scene = BattleModeFactory.buildBattleScene(ModeType.preview);
  const enterPromise = new Promise((resolve) => scene.on('enterSceneSucc', resolve, battleLayer));
  const createCamp = (campId: CampId) => ({
    campId,
    teamId: campId,
    userId: campId === PLAYER_CAMP ? 1 : -1,
    roleInfoList: roles.filter(({ baseInfo }) => baseInfo.campId === campId),
  });
  scene.enterBattle({
    modeType: ModeType.preview,
    battleId: 1,
    uiParent: battleLayer,
    // Any constant seed, so that the images are reproducible.
    randInfo: randInfo(7),
    campInfo: { [PLAYER_CAMP]: createCamp(PLAYER_CAMP), [ENEMY_CAMP]: createCamp(ENEMY_CAMP) },
  });
  await enterPromise;
  // Lets skills summon further roles.
  new PveSummonerRefreshPlugin(scene.battleModel).onActive();
  return scene;
}

/** Uses the caster's only skill. Prints an error if this is impossible. */
function useSkill(scene: BattleScene, caster: RoleInfoRecord, target: RoleInfoRecord): void {
  const [skill] = scene.battleModel.getModel('skillModel').getRoleAllSkillInfo(caster.baseInfo.id);
  skill.skillCD = 0;
  const { x, y } = target.baseInfo;
  if (skill.isPassive || !skill.useSkill({ pos: { x, y } }))
    console.error(`skill ${skill.skillId} is passive, or can't be used here`);
}

/** Draws the visible area at regular intervals, from left to right. Returns the data URL of the image. */
async function captureFrames(clock: ManualClock): Promise<string> {
  const { stage } = LayerManager.instance;
  const pixelRatio = stage.canvas.width / stage.width;
  const width = VISIBLE_AREA.width * pixelRatio;
  const height = VISIBLE_AREA.height * pixelRatio;
  const canvas = document.createElement('canvas');
  canvas.width = FRAME_COUNT * width;
  canvas.height = height;
  for (let i = 0; i < FRAME_COUNT; i++) {
    await clock.advance(INTERVAL_MS);
    stage.render();
    canvas.getContext('2d')!.drawImage(stage.canvas, 0, 0, width, height, i * width, 0, width, height);
  }
  return canvas.toDataURL();
}

/** Renders a skill, and returns the data URL of the image. Returns null if the skill doesn't exist. */
export async function drawSkill(id: number): Promise<string | null> {
  const row = rowsOf('skillBase').find((candidate) => candidate.id === id);
  if (!row) return null;
  registerActionsAndModes();
  installAvatarBackend();
  registerPreviewMode();

  const { field, battleLayer } = createField();
  const clock = stopClock();
  const roles = createDemoRoles(id, row.attackRange);
  const scene = await startBattle(roles, battleLayer);
  await clock.advance(READY_MS);
  const [caster, target] = roles;
  useSkill(scene, caster, target);
  const image = await captureFrames(clock);

  // Errors end the preview, so only a successful run must clean up.
  scene.dispose();
  field.destroy();
  clock.release();
  return image;
}
