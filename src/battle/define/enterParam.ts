import type { CampId } from '../../base/ids';
import type { RandInfo } from '../../base/randomUtil';
import type { PathHandler } from './avatar/avatarProxyFactory';
import type { RoleInfoRecord } from './info/roleRecord';

export interface CampInfo {
  campId: CampId;
  /** Camps of one team are friends. */
  teamId: number;
  nickname?: string;
  /** -1 for monsters. */
  userId: number;
  /** In the order in which they are added, which decides ties all battle long. */
  roleInfoList?: RoleInfoRecord[];
  /** Cards that can be offered, besides those for everybody. Without a list there are none at all. */
  rogueEventList?: number[];
  /** Cards that were picked before the battle. */
  pickedRogueEventList?: number[];
}

export interface BattleModeData {
  chapterId?: number;
  floor?: number;
  maxFloor?: number;
  maxSpeedRatio?: number;
  /** Of all cards only those that bring heroes take effect. */
  noSkill?: boolean;
  [field: string]: any;
}

/** Everything that a battle is made of. The same parameter and the same inputs give the same battle. */
export interface BattleEnterParam {
  modeType: number;
  battleId: number;
  /** Camp "1" is the player's, "2" the enemy's. */
  campInfo: Record<string, CampInfo>;
  randInfo: RandInfo;
  modeData?: BattleModeData;
  specialRuleList?: number[];
  bgPath?: string;
  /** Begins in the background: see `BattleUIModel`. */
  isBack?: boolean;
  /** ms of logic time. */
  timeLimit?: number;
  timeScale?: number;
  frameRate?: number;
  viewFrameRate?: number;
  battleScreenSizeScale?: number;
  battleSceneUIWidth?: number;
  battleSceneUIHeight?: number;
  battleSceneInitWidth?: number;
  battleSceneInitHeight?: number;
  uiParent?: unknown;
  uiParentLayer?: string;
  battleSceneUILayers?: string[];
  battleSceneLayers?: string[];
  pathHandler?: PathHandler;
}
