import type { CampId } from '../../base/ids';
import type { PathHandler } from './avatar/avatarProxyFactory';
import type { RoleInfoRecord, SkillRecord } from './info/roleRecord';

export interface CampInfo {
  campId: CampId;
  /** Camps of the same team are allies. */
  teamId: number;
  nickname?: string;
  /** ID of the player, or -1 for monsters. */
  userId: number;
  /** Sorted by the time of adding, which decides ties during the whole battle. */
  roleInfoList?: RoleInfoRecord[];
  /**
   * IDs of the cards ("rogue events") that can be offered, besides those for all players. Without this list, no cards are
   * offered.
   */
  rogueEventList?: number[];
  /** IDs of the cards that were picked before the battle. */
  pickedRogueEventList?: number[];
}

export interface BattleModeData {
  /** ID of the level. */
  chapterId?: number;
  /** Floor of the tower, and the highest one that the player has reached before. */
  floor?: number;
  maxFloor?: number;
  /** Number of speeds that the player can choose from. */
  maxSpeedRatio?: number;
  /** Only hero cards take effect. */
  noSkill?: boolean;
  /** Additional skills of all monsters. */
  monsterSkillInfoList?: SkillRecord[];
}

export type { BattleConfig } from '../core/scene/battleModel';

// Merged into the type of `core/`, which can't import from this folder.
declare module '../core/scene/battleModel' {
  interface BattleConfig {
    modeType: number;
    /** Key "1" is the player's camp, "2" the enemy's. */
    campInfo: Record<string, CampInfo>;
    modeData?: BattleModeData;
    specialRuleList?: number[];
    bgPath?: string;
    /** Starts with the view in the background: see `BattleUIModel`. */
    isBack?: boolean;
    /** Limit in ms of logic time. */
    timeLimit?: number;
    timeScale?: number;
    // Sizes in logic units. The displayed scene has its UI size, or else the default size multiplied by the scale.
    battleScreenSizeScale?: number;
    battleSceneUIWidth?: number;
    battleSceneUIHeight?: number;
    /** Size of the battlefield, by default that of the displayed scene. */
    battleSceneInitWidth?: number;
    battleSceneInitHeight?: number;
    /** Node that contains the battle. Default: the layer of the screen named `uiParentLayer`. */
    uiParent?: unknown;
    uiParentLayer?: string;
    /** Names of the layers of the whole battle, from back to front. */
    battleSceneUILayers?: string[];
    /** Names of the layers inside the scene, from back to front. */
    battleSceneLayers?: string[];
    pathHandler?: PathHandler;
  }
}
